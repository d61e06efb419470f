import { normalizeInviteCodeInput } from '@quorvelane/domain/teamPolicies';
import ChevronRight from 'lucide-react-native/icons/chevron-right';
import RefreshCw from 'lucide-react-native/icons/refresh-cw';
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '../../../components/Button';
import { Field } from '../../../components/Field';
import { IconButton } from '../../../components/IconButton';
import { Spinner } from '../../../components/Spinner';
import { Text } from '../../../components/Text';
import { TextBox } from '../../../components/TextBox';
import { useCopyable } from '../../../components/useCopyable';
import { useSupabaseSession } from '../../../library/session/useSupabaseSession';
import { forReader, gendered, type ReaderGender } from '../../../library/user/gendered';
import { useNullableOrganization } from '../../../library/user/organizationContext';
import { buildInviteHelpRequest, inviteContactsOf } from './buildInviteHelpRequest';
import { InviteRowCard } from './InviteRowCard';
import type { JoinedClinic } from './inviteRows';
import { useInviteAnswers } from './useInviteAnswers';

const PICK_CLINIC = gendered('اختر العيادة التي تريد فتحها الآن.', 'اختاري العيادة التي تريدين فتحها الآن.');

type Props = {
  heading: string;
  gender: ReaderGender;
  onBack: () => void;
  /** The clinic is open now. */
  onJoined: (organizationId: string) => void;
};

/** Shows the user's invitations, takes codes, and leads into the clinic that was joined. */
export function FindInviteStep({ heading, gender, onBack, onJoined }: Props) {
  const { rows, intentions, results, isBusy, list, choose, send } = useInviteAnswers();
  const [joined, setJoined] = useState<readonly JoinedClinic[]>([]);
  const [awaitedId, setAwaitedId] = useState<string | null>(null);
  useOpenWhenArrived(awaitedId, onJoined);

  const [codeText, setCodeText] = useState('');
  const [codeError, setCodeError] = useState<string>();
  const hasCode = codeText.trim() !== '';

  const answer = async () => {
    const code = normalizeInviteCodeInput(codeText);
    const isWrong = hasCode && !code;
    setCodeError(isWrong ? 'يتكوّن رمز الدعوة من ثمانية أرقام.' : undefined);
    if (isWrong) return;
    setCodeText('');
    const clinics = await send(code);
    setJoined(clinics);
    if (clinics.length === 1) setAwaitedId(clinics[0]?.id ?? null);
  };

  return (
    <View className="w-full gap-4">
      <View className="-ms-2 flex-row items-center gap-1">
        <IconButton icon={ChevronRight} label="رجوع" testID="invite-back" onPress={onBack} />
        <Text role="heading" className="shrink font-semibold text-lg">
          {heading}
        </Text>
      </View>
      {list.isPending ? <Waiting isOffline={list.isPaused} /> : null}
      {list.isError && (
        <Text role="alert" className="text-error-600 text-sm">
          تعذّر البحث عن دعواتك. لم تُفقد أي دعوة.
        </Text>
      )}
      {rows.map((entry) => (
        <InviteRowCard
          key={entry.row.id}
          {...entry}
          intention={intentions.get(entry.row.id)}
          result={results.get(entry.row.id)}
          isBusy={isBusy}
          gender={gender}
          onChoose={(choice) => choose(entry.row, choice)}
        />
      ))}
      {awaitedId ? (
        <View role="status" testID="invite-clinic-on-its-way" className="flex-row items-center gap-2">
          <Spinner />
          <Text className="shrink text-sm text-typography-600">بيانات العيادة في طريقها إلى هذا الجهاز.</Text>
        </View>
      ) : joined.length > 1 ? (
        <View className="gap-2">
          <Text className="text-sm">{forReader(PICK_CLINIC, gender)}</Text>
          {joined.map(({ id, name }) => (
            <Button key={id} variant="outline" onPress={() => setAwaitedId(id)}>
              <ButtonText>{name}</ButtonText>
            </Button>
          ))}
        </View>
      ) : (
        <>
          <CodeField text={codeText} error={codeError} onChange={setCodeText} onSubmit={answer} />
          <Button
            isDisabled={intentions.size === 0 && !hasCode}
            isLoading={isBusy}
            testID="invite-continue"
            onPress={answer}
          >
            <ButtonText>متابعة</ButtonText>
          </Button>
          <View>
            {list.isSuccess && rows.length === 0 && <NothingFound />}
            <RefreshInvitesButton isBusy={isBusy || list.isFetching} onPress={() => void list.refetch()} />
          </View>
        </>
      )}
    </View>
  );
}

/** A clinic can be opened only once its rows are on the device: until then the old one would stay open. */
const useOpenWhenArrived = (awaitedId: string | null, onOpened: (organizationId: string) => void) => {
  const { allOrganizations, setSelectedOrganizationId } = useNullableOrganization();
  const hasArrived = allOrganizations.some(({ id }) => id === awaitedId);
  // biome-ignore lint/correctness/useExhaustiveDependencies: it is opened once, whoever asks by then
  useEffect(() => {
    if (!awaitedId || !hasArrived) return;
    setSelectedOrganizationId(awaitedId);
    onOpened(awaitedId);
  }, [awaitedId, hasArrived]);
};

const Waiting = ({ isOffline }: { isOffline: boolean }) =>
  isOffline ? (
    <Text className="text-sm text-typography-600">ستظهر دعواتك عند توفّر الاتصال بالإنترنت.</Text>
  ) : (
    <View className="items-center py-4">
      <Spinner label="جارٍ البحث عن دعواتك" />
    </View>
  );

function NothingFound() {
  const [session] = useSupabaseSession();
  const account = { email: session?.user.email, phone: session?.user.phone };
  const request = buildInviteHelpRequest(account);
  const { onPress, hasJustBeenCopied } = useCopyable(request ?? '');
  if (!request) return null;
  return (
    <View testID="no-invites" className="items-start">
      {/* Whoever was invited by another address sees so here. */}
      <Text className="text-sm text-typography-600">{`لا توجد دعوة إلى ${inviteContactsOf(account)}.`}</Text>
      <Button variant="link" size="sm" testID="copy-invite-request" className="-ms-3" onPress={onPress}>
        <ButtonText>{hasJustBeenCopied ? 'تم النسخ!' : 'نسخ رسالة لطلب دعوة من العيادة'}</ButtonText>
      </Button>
    </View>
  );
}

const RefreshInvitesButton = ({ onPress, isBusy }: { onPress: () => void; isBusy: boolean }) => (
  <Button
    variant="link"
    action="secondary"
    size="sm"
    isDisabled={isBusy}
    testID="invite-refresh"
    className="-ms-3 self-start"
    onPress={onPress}
  >
    <ButtonIcon as={RefreshCw} />
    <ButtonText>البحث مُجدّدًا</ButtonText>
  </Button>
);

const CODE_LABEL = 'رمز الدعوة';

type CodeFieldProps = { text: string; error?: string; onChange: (text: string) => void; onSubmit: () => void };

const CodeField = ({ text, error, onChange, onSubmit }: CodeFieldProps) => (
  <Field label={CODE_LABEL} helper="إن وصلك رمز" error={error}>
    {(labelId) => (
      <TextBox
        aria-labelledby={labelId}
        aria-label={CODE_LABEL}
        isInvalid={Boolean(error)}
        value={text}
        onChangeText={onChange}
        onSubmitEditing={onSubmit}
        inputMode="numeric"
        isLeftToRight
        testID="invite-code-input"
      />
    )}
  </Field>
);
