/*
 * Turns one patient record into the buttons that a screen can offer: calls or number copies,
 * WhatsApp chats, then edit and archive or restore. Blank numbers are filtered out once, and the
 * contact buttons and their menus are all built from what remains. A press runs a small async
 * helper that does the work first and tracks the event only after it succeeded. Archiving takes a
 * longer path: the patient's debts are read from the local database, shown in a confirmation, and
 * only the confirmed press writes.
 */
import type { Ability } from '@quorvelane/domain/permissions';
import Phone from 'lucide-react-native/icons/phone';
import { useCallback, useMemo } from 'react';
import { useAlert, useConfirmDestructiveAction } from '#/components/alert/useConfirm';
import { editAndArchive } from '#/components/editAndArchive';
import { CopyIcon, WhatsAppIcon } from '#/components/icons';
import { useAmountsText } from '#/components/money/useAmountsText';
import { COPIED_LABEL, usePhoneContact } from '#/components/phone/usePhoneContact';
import type { RecordAction, RecordActionOptions } from '#/components/RecordAction';
import { useSystem, useSystemStatus } from '#/library/data/liveQueries';
import { createLogger } from '#/library/logging/createLogger';
import { useTracking } from '#/library/tracking/useTracking';
import { getFullName } from '#/utils/getFullName';
import { setPatientArchived } from '../archive/setPatientArchived';
import { createBuildPatientDebtsQuery } from '../list/createBuildQuery';
import { usePatientListRights } from '../list/usePatientListRights';
import { distinctNumbers, withWhatsApp } from '../phoneNumbers/patientPhones';

const logger = createLogger('PatientActions');

/**
 * The least a patient must have for these actions. The hook is generic over it, so `onEdit` gets
 * back the caller's own, fuller patient type.
 */
export type ActionPatient = {
  id: string;
  first_name?: string | null;
  last_name?: string | null;
  archived_at: string | null;
  /** Phone numbers in their order; the first is the primary one. */
  phone_numbers: readonly string[];
};

/**
 * One number in the menu of a contact button. `onPress` is already bound to that number, so the
 * menu needs no knowledge of calling or writing.
 */
export type PhoneChoiceOption = { id: string; phone: string; isPrimary: boolean; onPress: () => void };

export type PatientAction = RecordAction<'schedule'> & {
  /** All numbers of a patient with several. Only the first call action and the first chat action have them. */
  options?: readonly PhoneChoiceOption[];
};

const EDIT: Ability = { on: 'patients', action: 'edit' };
const ARCHIVE: Ability = { on: 'patients', action: 'archive' };
/**
 * One shared array, so that callers without a patient get the same reference on every render and
 * effects or memos that depend on it don't run again.
 */
const NO_NUMBERS: readonly string[] = [];

const ARCHIVE_QUESTION = [
  'بعد أرشفة المريض، لن يظهر المريض في قائمة المرضى أو نتائج البحث إلا إذا اخترت تضمين المرضى المؤرشفين في البحث أو التصفية.',
  'قد يؤثر ذلك على ظهور المعاملات المالية للمرضى.',
  'يمكنك إلغاء أرشفة المريض في أي وقت لاحق عبر تضمين المرضى المؤرشفين في البحث أو التصفية.',
].join('\n');

/** Reads what a patient still owes, in a sentence; empty if that is nothing, or not known on this device. */
const useOwedByPatient = () => {
  const { db } = useSystem();
  const { bills } = usePatientListRights();
  // During the first sync payments arrive after treatments, which would all seem unpaid until then.
  const { isFirstSyncCompleted } = useSystemStatus();
  const amountsText = useAmountsText();
  return useCallback(
    async (patientId: string) => {
      try {
        // Returns before the database is asked, so the confirmation simply has no sentence about
        // debts until the first sync is over.
        if (!isFirstSyncCompleted) return '';
        const owed = amountsText(await createBuildPatientDebtsQuery(patientId, bills)(db).execute());
        // An empty amounts text passes through `&&` as the empty string, which the archive
        // confirmation takes as "nothing to add".
        return owed && `ما زال على المريض للعيادة ${owed}.`;
      } catch (error) {
        // A failed read must not stop anybody from archiving. It is logged and gives the same
        // empty string as no debts, so the confirmation still opens.
        logger.warn('What a patient owes was not read', error);
        return '';
      }
    },
    [db, bills, isFirstSyncCompleted, amountsText],
  );
};

/**
 * The actions for a patient: call, write, edit, archive.
 *
 *     const { actions } = usePatientActions(patient, { onEdit: openForm, maxActionsPerType: 1 });
 */
export const usePatientActions = <Patient extends ActionPatient>(
  patient: Patient | null | undefined,
  {
    onEdit,
    maxActionsPerType = Number.POSITIVE_INFINITY,
    isCompact = false,
    onCopied,
  }: RecordActionOptions<Patient> = {},
) => {
  const { db } = useSystem();
  const { trackEvent } = useTracking();
  const contact = usePhoneContact();
  const alert = useAlert();
  const confirmDestructiveAction = useConfirmDestructiveAction();
  const readOwed = useOwedByPatient();

  const actions = useMemo((): PatientAction[] => {
    // Without a patient, for example while the record loads, there are no actions at all, so the
    // code below can rely on a patient.
    if (!patient) return [];
    // Blank entries are dropped here, before positions are counted: ['', 'A', 'B'] gives `phone-0`
    // for A and `phone-1` for B.
    const held = patient.phone_numbers.filter((number) => number.trim());
    // The menus and the tracked `phoneCount` use the distinct numbers, whereas the buttons
    // themselves are made from `held`.
    const distinct = distinctNumbers(held);
    const patientId = patient.id;
    const alertFailure = (message: string) => alert('خطأ', message, [{ text: 'إلغاء', style: 'cancel' }]);

    // Calls where the device can, and copies the number elsewhere. `actionId` is the button's id
    // even for a number picked from its menu: it is compared with `contact.copiedActionId` below,
    // so the copied label appears on the button that was pressed.
    const call = async (phone: string, actionId: string, pickedFromMenu: boolean) => {
      const usage = { patientId, phoneCount: distinct.length, pickedFromMenu };
      // Returns even if the call did not go through, so a device that can call never falls back to
      // copying. Only a successful call is tracked.
      if (contact.canCall) {
        if (await contact.call(phone)) trackEvent('patient:called', usage);
        return;
      }
      if (!(await contact.copy(phone, actionId))) return;
      onCopied?.();
      trackEvent('patient:copied_phone', usage);
    };

    const write = async (phone: string, pickedFromMenu: boolean) => {
      if (!(await contact.write(phone))) return;
      trackEvent('patient:messaged_whatsapp', { patientId, phoneCount: distinct.length, pickedFromMenu });
    };

    // Handles its own failures with a log entry and an alert, which is why the callers can drop
    // the promise with `void`. The event is tracked after the write, so a failed write leaves
    // none.
    const setArchived = async (isArchived: boolean) => {
      try {
        await setPatientArchived(db, { patientId, isArchived });
        trackEvent(isArchived ? 'patient:archived' : 'patient:unarchived', { patientId });
      } catch (error) {
        logger.error('The patient was not archived or restored', error);
        alertFailure(isArchived ? 'لم نستطع أرشفة المريض.' : 'لم نستطع إلغاء أرشفة المريض.');
      }
    };

    // Gives a menu only if there is something to choose. A single number yields undefined, and the
    // button acts on it directly. For A and B the ids are `phone-option-0` and `phone-option-1`,
    // and A is the primary one.
    const choices = (kind: 'phone' | 'whatsapp', numbers: readonly string[], choose: (phone: string) => void) =>
      numbers.length > 1
        ? numbers.map((phone, position) => ({
            id: `${kind}-option-${position}`,
            phone,
            isPrimary: position === 0,
            onPress: () => choose(phone),
          }))
        : undefined;

    // The limit cuts the buttons but not the menu, which gets the uncut `distinct`. With three
    // different numbers and `maxActionsPerType: 1` there is one call button, whose menu still
    // offers all three. The default of infinity cuts nothing.
    const calls = held.slice(0, maxActionsPerType).map((phone, position): PatientAction => {
      const id = `phone-${position}`;
      const copyLabel = contact.copiedActionId === id ? COPIED_LABEL : 'نسخ رقم الهاتف';
      return {
        id,
        type: 'phone',
        label: contact.canCall ? (isCompact ? 'اتصال' : 'اتصال برقم الهاتف') : copyLabel,
        icon: contact.canCall ? Phone : CopyIcon,
        phone,
        onPress: () => void call(phone, id, false),
        ...(position === 0 && {
          actionType: 'primary',
          options: choices('phone', distinct, (chosen) => void call(chosen, id, true)),
        }),
      };
    });

    // Numbers are narrowed by `withWhatsApp` before the limit applies, so a number it leaves out
    // does not use up a place. If the device can't write, the list is empty and no chat button
    // appears.
    const chats = (contact.canWrite ? withWhatsApp(held) : []).slice(0, maxActionsPerType).map(
      (phone, position): PatientAction => ({
        id: `whatsapp-${position}`,
        type: 'whatsapp',
        label: 'واتساب',
        icon: WhatsAppIcon,
        phone,
        onPress: () => void write(phone, false),
        ...(position === 0 && {
          options: choices('whatsapp', withWhatsApp(distinct), (chosen) => void write(chosen, true)),
        }),
      }),
    );

    const changes = editAndArchive({
      noun: 'المريض',
      editLabel: 'تعديل المريض',
      isArchived: Boolean(patient.archived_at),
      isCompact,
      onEdit: () => onEdit?.(patient),
      // The debts are awaited before the dialog opens, so its text is complete from the start.
      // `readOwed` turns its errors into an empty string, so a failed query can't keep the dialog
      // from opening.
      onArchive: async () => {
        const owed = await readOwed(patientId);
        confirmDestructiveAction({
          title: 'هل أنت متأكد؟',
          about: getFullName(patient),
          message: owed ? `${ARCHIVE_QUESTION}\n\n${owed}` : ARCHIVE_QUESTION,
          deletesNothing: true,
          destructiveActionLabel: 'أرشفة',
          onDestructiveActionPress: () => void setArchived(true),
        });
      },
      // Restoring calls the write directly, without the debts or the confirmation that archiving
      // has.
      onRestore: () => void setArchived(false),
      editAbility: EDIT,
      archiveAbility: ARCHIVE,
    });

    return [...calls, ...chats, ...changes];
  }, [
    patient,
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

  // `phoneNumbers` is the patient's own list, with blank and repeated entries still in it, unlike
  // the numbers behind the actions.
  return { actions, phoneNumbers: patient?.phone_numbers ?? NO_NUMBERS };
};
