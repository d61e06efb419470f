/*
 * Renders the step in which users answer their invitations or type a code. The rows, choices and
 * results live in useInviteAnswers; this component owns just the code's text and its error. The
 * button, Enter in the field and an outer frame's handle all lead to the same answer function,
 * which checks the code, sends everything and reports the joined clinics. The invitation list
 * decides whether a spinner, an offline note, an error or an offer to ask for an invitation
 * appears.
 */
import { normalizeInviteCodeInput } from '@quorvelane/domain/teamPolicies';
import RefreshCw from 'lucide-react-native/icons/refresh-cw';
import { type ReactNode, useEffect, useImperativeHandle, useState } from 'react';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { Field } from '#/components/Field';
import { Spinner } from '#/components/Spinner';
import { Text } from '#/components/Text';
import { TextBox } from '#/components/TextBox';
import { useCopyable } from '#/components/useCopyable';
import { useSupabaseSession } from '#/library/session/useSupabaseSession';
import type { ReaderGender } from '#/library/user/gendered';
import { buildInviteHelpRequest, inviteContactsOf } from './buildInviteHelpRequest';
import { InviteRowCard } from './InviteRowCard';
import type { JoinedClinic } from './inviteRows';
import { useInviteAnswers } from './useInviteAnswers';

/** The state of the "next" button, for a frame around this step that has its own. */
export type InviteStepState = { canGoOn: boolean; isBusy: boolean };

/**
 * A frame that passes handleRef should also pass onStateChange, as it otherwise can't tell when
 * its own button may be pressed.
 */
type Props = {
  gender: ReaderGender;
  /** Called before the answers are sent: from then on, clinics may arrive on the device. */
  onJoining?: () => void;
  /** Called with all clinics that were joined, if no answer failed. */
  onJoined: (clinics: readonly JoinedClinic[]) => void;
  /** Replaces the button and the code's field, once there is nothing more to answer. */
  outcome?: ReactNode;
  /** For a frame whose own button sends the answers: this step then shows none, and reports by `onStateChange`. */
  handleRef?: { current: { submit: () => unknown } | null };
  onStateChange?: (state: InviteStepState) => void;
};

/** Shows the user's invitations, and takes codes. */
export function FindInviteStep({ gender, onJoining, onJoined, outcome, handleRef, onStateChange }: Props) {
  const { rows, intentions, results, isBusy, list, choose, send } = useInviteAnswers();
  const [codeText, setCodeText] = useState('');
  const [codeError, setCodeError] = useState<string>();
  const hasCode = codeText.trim() !== '';
  // One choice or some typed text is enough to go on. The text may still be a wrong code: that is
  // told on submit, not by a disabled button.
  const canGoOn = intentions.size > 0 || hasCode;

  const answer = async () => {
    // Enter answers even while the button is busy.
    if (isBusy) return;
    const code = normalizeInviteCodeInput(codeText);
    // An empty field is no mistake, since choices can be sent without a code. Text that can't be
    // normalized to a code stops the sending of the choices too.
    const isWrong = hasCode && !code;
    setCodeError(isWrong ? 'يتكوّن رمز الدعوة من ثمانية أرقام.' : undefined);
    if (isWrong || !canGoOn) return;
    // The field is emptied before the request, so pressing Enter again does not submit the same
    // text; the code lives on as a row.
    setCodeText('');
    onJoining?.();
    // The code is handed over directly, because a state update made here would not be visible to
    // this call of send.
    const clinics = await send(code);
    // An empty list means that nothing was joined or that an answer failed. The user then stays on
    // this step, where the rows show their results.
    if (clinics.length > 0) onJoined(clinics);
  };
  // Has no dependency list on purpose of freshness: the handle is renewed after each render, so
  // submit sees the current text and choices and not those of the first render.
  useImperativeHandle(handleRef, () => ({ submit: answer }));
  // Pass a stable onStateChange. A new function at each render runs this effect again, and if it
  // sets state in the parent, the two keep rendering each other.
  useEffect(() => onStateChange?.({ canGoOn, isBusy }), [onStateChange, canGoOn, isBusy]);

  return (
    <>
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
      {outcome || (
        <>
          <CodeField text={codeText} error={codeError} onChange={setCodeText} onSubmit={answer} />
          {!handleRef && (
            <Button isDisabled={!canGoOn} isLoading={isBusy} testID="invite-continue" onPress={answer}>
              <ButtonText>متابعة</ButtonText>
            </Button>
          )}
          <View>
            {list.isSuccess && rows.length === 0 && <NothingFound />}
            <RefreshInvitesButton isBusy={isBusy || list.isFetching} onPress={() => void list.refetch()} />
          </View>
        </>
      )}
    </>
  );
}

/**
 * Offline comes from the query being paused: it has not failed and goes on once there is a
 * connection, so a spinner would promise too much.
 */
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
  // Null when the account has neither email nor phone. The hook below must still run at each
  // render, so it gets an empty text and the early return comes after it.
  const request = buildInviteHelpRequest(account);
  const { onPress, hasJustBeenCopied } = useCopyable(request ?? '');
  if (!request) return null;
  return (
    <View testID="no-invites" className="items-start">
      {/* Names the account's contacts, so that users who were invited at another address notice it. */}
      <Text className="text-sm text-typography-600">{`لا توجد دعوة إلى ${inviteContactsOf(account)}.`}</Text>
      <Button variant="link" size="sm" testID="copy-invite-request" className="-ms-3" onPress={onPress}>
        <ButtonText>{hasJustBeenCopied ? 'تم النسخ!' : 'نسخ رسالة لطلب دعوة من العيادة'}</ButtonText>
      </Button>
    </View>
  );
}

/**
 * Disabled both while answers are being sent and while the list is loading, so that a refresh
 * can't overlap either.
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

/**
 * Serves as the visible label and as the text box's own accessible name.
 */
const CODE_LABEL = 'رمز الدعوة';

type CodeFieldProps = { text: string; error?: string; onChange: (text: string) => void; onSubmit: () => void };

/**
 * Holds no state: text and error come from the step, which can therefore empty the field when it
 * sends. Submitting from the keyboard takes the same way as the button, including its check for a
 * request under way.
 */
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
