import { type ReactNode, useRef } from 'react';
import type { TextInput } from 'react-native';
import { useConfirmDestructiveAction } from '#/components/alert/useConfirm';
import { Footer, FormLayer } from '#/components/forms/fieldKit/FormLayer';
import { useSaveRecord } from '#/components/forms/fieldKit/useSaveRecord';
import { Text } from '#/components/Text';
import { showAlert } from '#/device/alert';
import { explainFailure } from '#/library/explainFailure';
import { createLogger } from '#/library/logging/createLogger';
import { BLOCKED_BLOCK_LABEL, type BlockedItemMeta } from '#/records/appointments/block/calendarItem';
import { UserFacingError } from '#/utils/UserFacingError';
import { BlockedTimeFormBody, useBlockableMembers } from './BlockedTimeFormBody';
import {
  type BlockedTimeFormValues,
  type BlockedTimePrefill,
  type BlockedTimeSubmission,
  blockedTimeToFormValues,
  newBlockedTime,
  toSubmission,
  validateBlockedTime,
} from './blockedTimeValues';

export const ALL_DAY_BLOCKED_LABEL = 'يوم إجازة';

const NO_MEMBER_ERROR = 'لم تُحفظ الفترة: انتهت عضويتك في هذه العيادة.';
const logger = createLogger('BlockedTime');
const failures = { notStored: 'تعذّر حفظ الفترة. بقي ما أدخلته كما هو', incomplete: 'حُفظت الفترة' };

type Props = {
  isOpen: boolean;
  onOpenChange: (isOpen: boolean) => void;
  /** Null for a new one. */
  existing: BlockedItemMeta | null;
  /** The times of a new one, which else begins now. */
  prefill: BlockedTimePrefill | null;
  /** Whether a new one is a day off. */
  isNewAllDay?: boolean;
  onAllDayChange: (isAllDay: boolean) => void;
  newBlockedMemberId: string | null;
  viewerMembershipId: string | null;
  /** Without it, what is saved is the viewer's own. */
  canSelectMember: boolean;
  /** Leads to the visits that are in the way of a stored one. */
  visits?: ReactNode;
  /** Why nothing can be saved. */
  refusal?: string;
  onSubmit: (submission: BlockedTimeSubmission) => Promise<void>;
  /** Absent where it may not be deleted. */
  onDelete?: () => Promise<void>;
};

/** Says when the clinic or one of its doctors takes no appointments. */
export const BlockedTimeFormLayer = (props: Props) => <BlockedTimeForm key={props.existing?.id ?? 'new'} {...props} />;

function BlockedTimeForm({
  isOpen,
  onOpenChange,
  existing,
  prefill,
  isNewAllDay = false,
  onAllDayChange,
  newBlockedMemberId,
  viewerMembershipId,
  canSelectMember,
  visits,
  refusal,
  onSubmit,
  onDelete,
}: Props) {
  const confirmDestructiveAction = useConfirmDestructiveAction();
  const isAllDay = existing ? existing.is_all_day : isNewAllDay;
  const label = isAllDay ? ALL_DAY_BLOCKED_LABEL : BLOCKED_BLOCK_LABEL;
  const members = useBlockableMembers(existing ? existing.assigned_organization_member_id : newBlockedMemberId);
  // Until a doctor has been proposed, what is saved would close the whole clinic.
  const canSave = refusal === undefined && !(canSelectMember && !existing && members.isLoading);
  const close = () => onOpenChange(false);
  const submit = useSaveRecord({
    save: async (entered: BlockedTimeFormValues, opened: BlockedTimeFormValues) => {
      const memberId = canSelectMember ? entered.assigned_organization_member_id : viewerMembershipId;
      // Without a member the whole clinic would be closed.
      if (!canSelectMember && !memberId) throw new UserFacingError(NO_MEMBER_ERROR);
      const values = { ...entered, assigned_organization_member_id: memberId };
      await onSubmit(toSubmission(values, opened, isAllDay));
      return values;
    },
    onClose: close,
    failures,
  });
  const askToDelete = () =>
    confirmDestructiveAction({
      title: `حذف ${label}`,
      message: 'لا يمكن استعادة هذه الفترة بعد حذفها',
      destructiveActionLabel: 'حذف',
      onDestructiveActionPress: async () => {
        try {
          await onDelete?.();
        } catch (error) {
          logger.error('Time without appointments was not deleted', error);
          showAlert('لم تُحذف الفترة', explainFailure(error, 'تعذّر حذف الفترة'));
          return;
        }
        close();
      },
    });
  const reason = useRef<TextInput>(null);
  return (
    <FormLayer
      title={existing ? `تعديل ${label}` : isAllDay ? label : `${label} جديدة`}
      size="lg"
      testID="blocked-time-form"
      isOpen={isOpen}
      onClose={close}
      initialFocusRef={reason}
      wrapperProps={{
        initialValues: existing ? blockedTimeToFormValues(existing) : newBlockedTime(prefill, newBlockedMemberId),
        // What the form was opened with stays: it tells the time, and what was changed since.
        initialValuesEqual: () => true,
        validate: isAllDay ? undefined : validateBlockedTime,
        onSubmit: submit,
      }}
      footer={canSave && <Footer onDelete={existing && onDelete ? askToDelete : undefined} />}
    >
      {refusal && <Text className="mb-3 text-sm text-typography-500">{refusal}</Text>}
      <BlockedTimeFormBody
        isAllDay={isAllDay}
        onAllDayChange={existing ? undefined : onAllDayChange}
        members={members}
        readOnly={refusal !== undefined}
        viewerMembershipId={viewerMembershipId}
        canSelectMember={canSelectMember}
        initialFocusRef={reason}
      />
      {visits}
    </FormLayer>
  );
}
