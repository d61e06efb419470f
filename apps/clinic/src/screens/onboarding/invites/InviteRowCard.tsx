/*
 * Draws one row of the invitation list, either an invitation matched to the user or a typed code,
 * together with its answer buttons or its final result. The card keeps no state of its own:
 * intention and result come in as props, and a press only reports a choice through onChoose.
 * Nothing is sent from here. Rejecting an invitation of a named clinic passes through a
 * confirmation first, while accepting reports at once.
 */
import { mapRole } from '@quorvelane/domain/permissions/roleTexts';
import { View } from 'react-native';
import { useConfirmDestructiveAction } from '#/components/alert/useConfirm';
import { Button, ButtonText } from '#/components/Button';
import { radioKeys, radioTabIndex } from '#/components/radioKeys';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { forReader, gendered, type ReaderGender } from '#/library/user/gendered';
import { formatInviteCode } from '#/records/team/formatInviteCode';
import { mergeClasses } from '#/utils/mergeClasses';
import { sayCount } from '#/utils/sayCount';
import type { GroupedInviteRow, InviteChoice, InviteResult, MatchedRow } from './inviteRows';

/**
 * The forms for one and two already say the number in words; the others are the bare noun.
 */
const INVITES = { one: 'دعوة واحدة', two: 'دعوتان', few: 'دعوات', many: 'دعوة', other: 'دعوة' };
const PICK_ONE = gendered('اختر واحدة فقط.', 'اختاري واحدة فقط.');
/**
 * The status failed has no line here. A failed row therefore keeps its buttons, so that the answer
 * can be changed or tried again, and shows its error message beneath them.
 */
const doneLines: Partial<Record<InviteResult['status'], string>> = {
  joined: 'تم الانضمام ✓',
  declined: 'تم رفض الدعوة',
  superseded: 'انضممت إلى هذه العيادة بدعوة أخرى.',
};

type Props = GroupedInviteRow & {
  /**
   * Undefined means undecided: neither button is checked.
   */
  intention?: InviteChoice;
  result?: InviteResult;
  isBusy: boolean;
  gender: ReaderGender;
  onChoose: (choice: InviteChoice) => void;
};

/** One invitation: who invites to what, and the answer to it. */
export function InviteRowCard({ row, groupSize, firstOfGroup, intention, result, isBusy, gender, onChoose }: Props) {
  const { numberFormatter } = useLocale();
  // Undefined without a result and also after a failure; the buttons and the group hint depend on
  // it.
  const doneLine = result && doneLines[result.status];
  // A code has a name only once it was redeemed, and that name can be the formatted code itself if
  // no better one was found. Before that the value is undefined or false, and the card says that
  // the name will follow.
  const clinicName = row.kind === 'matched' ? row.organizationName : result?.status === 'joined' && result.name;
  return (
    <View
      testID={`invite-row-${row.id}`}
      className={mergeClasses(
        'gap-2 rounded-lg border p-4',
        intention === 'accept' ? 'border-2 border-primary-600' : 'border-outline-200',
      )}
    >
      {row.kind === 'matched' && firstOfGroup && groupSize > 1 && !doneLine && (
        <Text testID={`invite-group-hint-${row.organizationId}`} className="text-typography-500 text-xs">
          {`وصلتك ${sayCount(groupSize, INVITES, numberFormatter.format)} من هذه العيادة. ${forReader(PICK_ONE, gender)}`}
        </Text>
      )}
      {row.kind === 'code' && <Text className="font-num-bold text-lg">{formatInviteCode(row.id)}</Text>}
      {clinicName ? (
        <Text testID={`invite-row-clinic-${row.id}`} className="font-semibold text-lg">
          {clinicName}
        </Text>
      ) : (
        <Text className="text-typography-500 text-xs">سيظهر اسم العيادة بعد الانضمام.</Text>
      )}
      {row.kind === 'matched' && <Offer {...row} />}
      {doneLine ? (
        <Text testID={`invite-row-done-${row.id}`} className="font-semibold text-sm">
          {doneLine}
        </Text>
      ) : (
        <InviteRowActions
          intention={intention}
          onChoose={onChoose}
          isDisabled={isBusy}
          testIdSuffix={row.id}
          confirmLabel={row.kind === 'matched' ? row.organizationName : undefined}
        />
      )}
      {result?.status === 'failed' && (
        <Text role="alert" testID={`invite-row-error-${row.id}`} className="text-error-600 text-xs">
          {result.message}
        </Text>
      )}
    </View>
  );
}

/**
 * Shows the roles offered and who invites. A role that mapRole doesn't know appears under its raw
 * key. With no roles and no inviter, both parts are empty and are filtered out, so nothing is
 * drawn instead of a lone separator.
 */
function Offer({ roles, inviterName }: MatchedRow) {
  const parts = [roles.map((role) => mapRole(role) ?? role).join('، '), inviterName && `من ${inviterName}`];
  const line = parts.filter(Boolean).join(' · ');
  return line ? <Text className="text-sm text-typography-500">{line}</Text> : null;
}

type ActionsProps = {
  intention?: InviteChoice;
  onChoose: (choice: InviteChoice) => void;
  isDisabled: boolean;
  testIdSuffix: string;
  /** The clinic's name. With it, a rejection must be confirmed. */
  confirmLabel?: string;
};

/**
 * Two buttons that act as a radio group, except that pressing the chosen one again reports the
 * same choice once more, which the caller can take as a withdrawal.
 */
function InviteRowActions({ intention, onChoose, isDisabled, testIdSuffix, confirmLabel }: ActionsProps) {
  const confirm = useConfirmDestructiveAction();
  const reject = () => {
    // No question is asked when a rejection is already set, since the press then takes it back,
    // nor for a typed code, which has no clinic name to ask about.
    if (intention === 'reject' || !confirmLabel) return onChoose('reject');
    confirm({
      title: 'رفض الدعوة؟',
      message: `سيُرسَل رفض دعوة «${confirmLabel}» عند المتابعة، ولا يمكن التراجع بعده.`,
      deletesNothing: true,
      destructiveActionLabel: 'تأكيد الرفض',
      // Runs only after the confirmation. If the dialog is dismissed, the earlier intention stays
      // as it was.
      onDestructiveActionPress: () => onChoose('reject'),
    });
  };
  // The props that both buttons share. The press handler is left out because a rejection goes
  // through reject and an acceptance straight to onChoose.
  const radio = (choice: InviteChoice) =>
    ({
      role: 'radio',
      'aria-checked': intention === choice,
      tabIndex: radioTabIndex(intention === choice, choice === 'reject', intention !== undefined),
      variant: intention === choice ? 'solid' : 'outline',
      isDisabled,
      size: 'sm',
      className: 'flex-1',
      testID: `invite-${choice}-${testIdSuffix}`,
    }) as const;
  return (
    <View
      role="radiogroup"
      aria-label="الرد على الدعوة"
      className="flex-row gap-2 pt-1"
      {...radioKeys({ isChosenAtOnce: false })}
    >
      <Button {...radio('reject')} action={intention === 'reject' ? 'negative' : 'secondary'} onPress={reject}>
        <ButtonText>رفض</ButtonText>
      </Button>
      <Button {...radio('accept')} onPress={() => onChoose('accept')}>
        <ButtonText>قبول</ButtonText>
      </Button>
    </View>
  );
}
