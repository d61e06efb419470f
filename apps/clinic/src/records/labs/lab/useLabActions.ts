/*
 * Turns a lab into the list of things a member can do with it. Blank phone numbers are dropped
 * first, then each remaining number can give a call, a copy and a chat, and editing and archiving
 * follow. The list is memoized and rebuilt when the lab, the options or the phone contact change,
 * which is how a copied number gets its new label. What the clinic owes is queried only when
 * archiving is requested, and the confirmation waits for it. Events are tracked after the action
 * went through, so failed or cancelled ones aren't counted.
 */
import type { Ability } from '@quorvelane/domain/permissions';
import Phone from 'lucide-react-native/icons/phone';
import { useCallback, useMemo } from 'react';
import { useAlert, useConfirmDestructiveAction } from '#/components/alert/useConfirm';
import { editAndArchive } from '#/components/editAndArchive';
import { CopyIcon, WhatsAppIcon } from '#/components/icons';
import { COPIED_LABEL, usePhoneContact } from '#/components/phone/usePhoneContact';
import type { RecordAction, RecordActionOptions } from '#/components/RecordAction';
import { useSystem, useSystemStatus } from '#/library/data/liveQueries';
import { createLogger } from '#/library/logging/createLogger';
import { useCan } from '#/library/permissions/useCan';
import { useTracking } from '#/library/tracking/useTracking';
import { useOwedNote } from '#/records/money/useOwedNote';
import { withWhatsApp } from '#/records/patients/phoneNumbers/patientPhones';
import { createBuildLabLeftQuery } from '../labAccount/createBuildLabLeftQuery';
import { setArchived } from '../setArchived';

const logger = createLogger('LabActions');

/**
 * Covers archiving and restoring too: it is passed below as both `editAbility` and
 * `archiveAbility`.
 */
export const EDIT_LABS: Ability = { on: 'labs', action: 'edit' };
const READ_LAB_MONEY: Ability = { on: 'non_own_transactions', action: 'read' };

const ARCHIVE_QUESTION = 'لن يظهر هذا المخبر عند إضافة أعمال مخبرية جديدة. يمكنك إلغاء الأرشفة لاحقًا.';
/**
 * Added only behind a sentence about what is owed. If `readOwed` gives an empty text, the
 * confirmation shows `ARCHIVE_QUESTION` alone.
 */
const ACCOUNT_HIDDEN = 'بعد الأرشفة لا يظهر حسابه بين حسابات المخابر.';
/**
 * One shared array, so that callers get the same reference on each render while there is no lab.
 */
const NO_NUMBERS: readonly string[] = [];

export type ActionLab = {
  id: string;
  name?: string | null;
  /**
   * Null while the lab is active; any date makes `editAndArchive` treat it as archived.
   */
  archived_at: string | null;
  phone_numbers: readonly string[];
};

export type LabAction = RecordAction<'copy'>;

/** Reads what the clinic still owes a lab, in a sentence; empty if it owes nothing, or where the member may not know. */
const useOwedToLab = () => {
  const owedNote = useOwedNote();
  const isAllowed = useCan(READ_LAB_MONEY).ok;
  // During the first sync payments arrive after the work, which would all seem unpaid until then.
  const { isFirstSyncCompleted } = useSystemStatus();
  const isKnown = isAllowed && isFirstSyncCompleted;
  return useCallback(
    async (labId: string) => {
      try {
        // The `await` has to stay inside the `try`: returning the bare promise would let a failed
        // query reject in `onArchive`, and the confirmation would never open.
        return isKnown ? await owedNote(createBuildLabLeftQuery(labId)) : '';
      } catch (error) {
        logger.warn('What the clinic owes a lab was not read', error);
        return '';
      }
    },
    [owedNote, isKnown],
  );
};

/** The actions for a lab: call, copy the number, write, edit, archive. */
export const useLabActions = <Lab extends ActionLab>(
  lab: Lab | null | undefined,
  { onEdit, maxActionsPerType = Number.POSITIVE_INFINITY, isCompact = false, onCopied }: RecordActionOptions<Lab> = {},
) => {
  const { db } = useSystem();
  const { trackEvent } = useTracking();
  const contact = usePhoneContact();
  const alert = useAlert();
  const confirmDestructiveAction = useConfirmDestructiveAction();
  const readOwed = useOwedToLab();

  const actions = useMemo((): LabAction[] => {
    if (!lab) return [];
    const labId = lab.id;
    // Filtered before positions are given, so ['  ', '123'] yields `phone-0` for '123', and a
    // blank entry uses up none of `maxActionsPerType`.
    const phones = lab.phone_numbers.filter((phone) => phone.trim());

    // Handles its own failures with a log entry and an alert, which is why the callers below can
    // start it with `void`. The event comes after the write, so a failed write tracks nothing.
    const archive = async (isArchived: boolean) => {
      try {
        await setArchived(db, { table: 'labs', id: labId, isArchived });
        trackEvent(isArchived ? 'lab:archived' : 'lab:unarchived', { labId });
      } catch (error) {
        logger.error(isArchived ? 'Failed to archive lab' : 'Failed to unarchive lab', error);
        const message = isArchived ? 'لم نستطع أرشفة المخبر.' : 'لم نستطع إلغاء أرشفة المخبر.';
        alert('خطأ', message, [{ text: 'إلغاء', style: 'cancel' }]);
      }
    };

    // Without a limit, `slice(0, Infinity)` keeps all numbers. Only the first call is marked as
    // primary.
    const calls = (contact.canCall ? phones : []).slice(0, maxActionsPerType).map(
      (phone, position): LabAction => ({
        id: `phone-${position}`,
        type: 'phone',
        label: isCompact ? 'اتصال' : 'اتصال برقم الهاتف',
        icon: Phone,
        phone,
        onPress: async () => {
          if (await contact.call(phone)) trackEvent('lab:called', { labId });
        },
        ...(position === 0 && { actionType: 'primary' }),
      }),
    );

    const copies = phones.slice(0, maxActionsPerType).map((phone, position): LabAction => {
      // Also handed to `contact.copy`, and compared with `copiedActionId` to show the copied label
      // on this button alone. Both uses must get the same id.
      const id = `copy-${position}`;
      const label = isCompact ? 'نسخ الرقم' : 'نسخ رقم الهاتف';
      return {
        id,
        type: 'copy',
        label: contact.copiedActionId === id ? COPIED_LABEL : label,
        icon: CopyIcon,
        phone,
        onPress: async () => {
          // `onCopied` and the event are skipped if nothing was copied.
          if (!(await contact.copy(phone, id))) return;
          onCopied?.();
          trackEvent('lab:copied_phone', { labId });
        },
      };
    });

    // The limit is applied after `withWhatsApp`, so it counts the numbers returned by it, and a
    // position here needn't be the same number as in `calls`.
    const chats = (contact.canWrite ? withWhatsApp(phones) : []).slice(0, maxActionsPerType).map(
      (phone, position): LabAction => ({
        id: `whatsapp-${position}`,
        type: 'whatsapp',
        label: 'واتساب',
        icon: WhatsAppIcon,
        phone,
        onPress: async () => {
          if (await contact.write(phone)) trackEvent('lab:messaged_whatsapp', { labId });
        },
      }),
    );

    const changes = editAndArchive({
      noun: 'المخبر',
      editLabel: 'تعديل بيانات المخبر',
      isArchived: Boolean(lab.archived_at),
      isCompact,
      onEdit: () => onEdit?.(lab),
      onArchive: async () => {
        // Read before the dialog opens, because its message is built once from the result. An
        // empty text is removed by `filter(Boolean)`, so no blank paragraph is left.
        const owed = await readOwed(labId);
        confirmDestructiveAction({
          title: 'أرشفة المخبر',
          about: lab.name ?? undefined,
          message: [ARCHIVE_QUESTION, owed && `${owed} ${ACCOUNT_HIDDEN}`].filter(Boolean).join('\n\n'),
          deletesNothing: true,
          destructiveActionLabel: 'أرشفة',
          onDestructiveActionPress: () => void archive(true),
        });
      },
      // Restoring runs at once, without a confirmation.
      onRestore: () => void archive(false),
      editAbility: EDIT_LABS,
      archiveAbility: EDIT_LABS,
    });

    return [...calls, ...copies, ...chats, ...changes];
  }, [
    lab,
    onEdit,
    maxActionsPerType,
    isCompact,
    onCopied,
    db,
    trackEvent,
    contact,
    alert,
    confirmDestructiveAction,
    readOwed,
  ]);

  return { actions, phoneNumbers: lab?.phone_numbers ?? NO_NUMBERS };
};
