/*
 * Lets a user answer invitations, add invite codes and then enter a joined clinic. Rows, choices
 * and results come from one hook and are matched by row id; sending the answers yields the clinics
 * joined. A single clinic is awaited at once, while several are offered as buttons. Once the
 * awaited clinic is among the user's organizations, it is selected and the caller is told.
 */
import { normalizeInviteCodeInput } from '@quorvelane/domain/teamPolicies';
import ChevronRight from 'lucide-react-native/icons/chevron-right';
import RefreshCw from 'lucide-react-native/icons/refresh-cw';
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '../../components/Button';
import { Field } from '../../components/Field';
import { IconButton } from '../../components/IconButton';
import { Spinner } from '../../components/Spinner';
import { Text } from '../../components/Text';
import { TextBox } from '../../components/TextBox';
import { useCopyable } from '../../components/useCopyable';
import { useSupabaseSession } from '../../library/session/useSupabaseSession';
import { forReader, gendered, type ReaderGender } from '../../library/user/gendered';
import { useNullableOrganization } from '../../library/user/organizationContext';
import { buildInviteHelpRequest } from './buildInviteHelpRequest';
import { InviteRowCard } from './InviteRowCard';
import type { JoinedClinic } from './inviteRows';
import { useInviteAnswers } from './useInviteAnswers';

/**
 * The same sentence in its masculine and feminine forms; `forReader` picks one by the reader's
 * gender, so both must change together.
 */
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
  // `intentions` are the choices made but not necessarily sent, and `results` belong to single
  // rows; both are looked up by row id. The continue button stays disabled until there is at least
  // one intention.
  const { rows, intentions, results, isBusy, list, addCode, choose, send } = useInviteAnswers();
  // Filled only by sending. It matters for display when it holds more than one clinic, since the
  // user then has to pick.
  const [joined, setJoined] = useState<readonly JoinedClinic[]>([]);
  // The clinic to open once it arrives. While this is set, the status line replaces the clinic
  // buttons, the code field and the continue button, so no second choice can be made.
  const [awaitedId, setAwaitedId] = useState<string | null>(null);
  useOpenWhenArrived(awaitedId, onJoined);

  // Sends the choices and decides what follows by the number of clinics joined. With none, as when
  // every invitation was declined, the form stays; with one, waiting begins without a further
  // question; with two or more, nothing is awaited until a button is pressed.
  const answer = async () => {
    const clinics = await send();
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
      {list.isSuccess && rows.length === 0 && <NothingFound />}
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
          <RefreshInvitesButton isBusy={isBusy || list.isFetching} onPress={() => void list.refetch()} />
          <CodeField onAdd={addCode} />
          <Button isDisabled={intentions.size === 0} isLoading={isBusy} testID="invite-continue" onPress={answer}>
            <ButtonText>متابعة</ButtonText>
          </Button>
        </>
      )}
    </View>
  );
}

/** A clinic can be opened only once its rows are on the device: until then the old one would stay open. */
const useOpenWhenArrived = (awaitedId: string | null, onOpened: (organizationId: string) => void) => {
  const { allOrganizations, setSelectedOrganizationId } = useNullableOrganization();
  // Recomputed on each render, so the effect below runs when the list first contains the clinic.
  // If it is already there when the waiting begins, the clinic opens straight away.
  const hasArrived = allOrganizations.some(({ id }) => id === awaitedId);
  // biome-ignore lint/correctness/useExhaustiveDependencies: it is opened once, whoever asks by then
  useEffect(() => {
    // Both conditions are needed, and they can come true in either order.
    if (!awaitedId || !hasArrived) return;
    // Selected before the caller is told, so that `onOpened` follows the request to switch
    // clinics.
    setSelectedOrganizationId(awaitedId);
    onOpened(awaitedId);
  }, [awaitedId, hasArrived]);
};

/**
 * While the search is paused a spinner would promise progress that cannot come, so a text says
 * when the invitations will appear.
 */
const Waiting = ({ isOffline }: { isOffline: boolean }) =>
  isOffline ? (
    <Text className="text-sm text-typography-600">ستظهر دعواتك عند توفّر الاتصال بالإنترنت.</Text>
  ) : (
    <View className="items-center py-4">
      <Spinner label="جارٍ البحث عن دعواتك" />
    </View>
  );

/**
 * Shown only after a successful search without rows, so a failed or still pending search is never
 * presented as having no invitations.
 */
function NothingFound() {
  const [session] = useSupabaseSession();
  // Built from the email address and phone number of the session, either of which may be absent.
  // The result can be empty, and then the copy button is left out.
  const request = buildInviteHelpRequest({ email: session?.user.email, phone: session?.user.phone });
  // Called even without a request, because hooks must run in the same order on every render.
  const { onPress, hasJustBeenCopied } = useCopyable(request ?? '');
  return (
    <View testID="no-invites" className="items-start gap-2">
      <Text className="text-sm text-typography-600">لا توجد دعوة إلى بريدك الإلكتروني أو رقم هاتفك.</Text>
      {request && (
        <Button variant="link" size="sm" testID="copy-invite-request" className="-ms-3" onPress={onPress}>
          <ButtonText>{hasJustBeenCopied ? 'تم النسخ!' : 'نسخ رسالة لطلب دعوة من العيادة'}</ButtonText>
        </Button>
      )}
    </View>
  );
}

/**
 * `isBusy` is wider here than in the step itself: it also covers a running fetch, so the search
 * cannot be started twice from this button.
 */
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

/**
 * Keeps the typed text and its error to itself; the step receives only codes that passed
 * normalisation. The keyboard's submit key and the button share one handler, so both apply the
 * same check.
 */
function CodeField({ onAdd }: { onAdd: (code: string) => void }) {
  const [text, setText] = useState('');
  const [error, setError] = useState<string>();
  const add = () => {
    const code = normalizeInviteCodeInput(text);
    // Clears an earlier error as soon as a code is accepted. Typing alone does not clear it: the
    // message stays until the next attempt.
    setError(code ? undefined : 'يتكوّن رمز الدعوة من ثمانية أرقام.');
    // A rejected input stays in the box so that it can be corrected; only an accepted code empties
    // it, ready for another.
    if (!code) return;
    onAdd(code);
    setText('');
  };
  return (
    <Field label={CODE_LABEL} helper="إن وصلك رمز" error={error}>
      {(labelId) => (
        <View className="flex-row gap-2">
          <TextBox
            aria-labelledby={labelId}
            aria-label={CODE_LABEL}
            isInvalid={Boolean(error)}
            value={text}
            onChangeText={setText}
            onSubmitEditing={add}
            inputMode="numeric"
            isLeftToRight
            className="min-w-0 flex-1"
            testID="invite-code-input"
          />
          <Button variant="outline" testID="invite-code-add" onPress={add}>
            <ButtonText>إضافة</ButtonText>
          </Button>
        </View>
      )}
    </Field>
  );
}
