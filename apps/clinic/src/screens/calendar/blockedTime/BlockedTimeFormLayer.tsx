import { type ReactNode, useRef } from 'react';
import { type TextInput, View } from 'react-native';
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
  /** The blocked time to edit; null for a new one. */
  existing: BlockedItemMeta | null;
  /** The times of a new one; null lets it begin now. */
  prefill: BlockedTimePrefill | null;
  /** Whether a new one is a whole day off. */
  defaultAllDay?: boolean;
  onAllDayChange: (isAllDay: boolean) => void;
  newBlockedMemberId: string | null;
  /** Whether a doctor has to be chosen, and nobody is proposed. */
  isMemberAsked: boolean;
  viewerMembershipId: string | null;
  /** Without it, the form blocks the viewer's own time. */
  canSelectMember: boolean;
  /** A button that lists the visits in a stored time. */
  visits?: ReactNode;
  /** Why the user may not save; undefined if they may. */
  refusal?: string;
  onSubmit: (submission: BlockedTimeSubmission) => Promise<void>;
  /** Absent where the time can't be deleted. */
  onDelete?: () => Promise<void>;
};

/** The form of a blocked time: hours or a day in which the clinic or one of its doctors takes no appointments. */
export const BlockedTimeFormLayer = (props: Props) => <BlockedTimeForm key={props.existing?.id ?? 'new'} {...props} />;

function BlockedTimeForm({
  isOpen,
  onOpenChange,
  existing,
  prefill,
  defaultAllDay = false,
  onAllDayChange,
  newBlockedMemberId,
  isMemberAsked,
  viewerMembershipId,
  canSelectMember,
  visits,
  refusal,
  onSubmit,
  onDelete,
}: Props) {
  const confirmDestructiveAction = useConfirmDestructiveAction();
  const isAllDay = existing ? existing.is_all_day : defaultAllDay;
  const label = isAllDay ? ALL_DAY_BLOCKED_LABEL : BLOCKED_BLOCK_LABEL;
  const members = useBlockableMembers(existing ? existing.assigned_organization_member_id : newBlockedMemberId);
  // Until the doctors have loaded and one is proposed, saving would close the whole clinic.
  const isWaiting = refusal === undefined && canSelectMember && !existing && members.isLoading;
  const canSave = refusal === undefined && !isWaiting;
  const close = () => onOpenChange(false);
  const submit = useSaveRecord({
    save: async (entered: BlockedTimeFormValues, opened: BlockedTimeFormValues) => {
      // Enter saves, too, and gets here while there is no button yet.
      if (!canSave) return null;
      const memberId = canSelectMember ? entered.assigned_organization_member_id : viewerMembershipId;
      // A blocked time without a member closes the whole clinic.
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
  const newTitle = isAllDay ? label : `${label} جديدة`;
  return (
    <FormLayer
      title={existing ? `تعديل ${label}` : canSelectMember ? newTitle : `${newTitle} في جدولك`}
      size="lg"
      testID="blocked-time-form"
      isOpen={isOpen}
      onClose={close}
      initialFocusRef={reason}
      wrapperProps={{
        initialValues: existing ? blockedTimeToFormValues(existing) : newBlockedTime(prefill, newBlockedMemberId),
        // Keep the values with which the form was opened: a new one's depend on the current time, and changes are
        // computed from them.
        initialValuesEqual: () => true,
        validate: isAllDay ? undefined : validateBlockedTime,
        onSubmit: submit,
      }}
      footer={canSave && <Footer onDelete={existing && onDelete ? askToDelete : undefined} />}
    >
      {refusal && <Text className="mb-3 text-sm text-typography-500">{refusal}</Text>}
      {/* What is typed waits until the layer has its first field, since Tab and Enter are to find the save button. */}
      <View aria-busy={isWaiting}>
        <BlockedTimeFormBody
          isAllDay={isAllDay}
          onAllDayChange={existing ? undefined : onAllDayChange}
          members={members}
          isMemberAsked={isMemberAsked}
          readOnly={refusal !== undefined}
          viewerMembershipId={viewerMembershipId}
          canSelectMember={canSelectMember}
          initialFocusRef={isWaiting ? undefined : reason}
        />
      </View>
      {visits}
    </FormLayer>
  );
}
