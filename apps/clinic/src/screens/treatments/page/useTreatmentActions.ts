/*
 * Builds the list of actions for a treatment's page from its payment state, its patient and the
 * handles that the surrounding provider shares. The bill decides whether a payment action leads
 * the list and which one; the other actions get their handlers from the handles, the calendar hook
 * or the router. Each entry carries the ability it needs, but nothing is filtered by ability here.
 * The hook must run below the provider of the action handles.
 */
import type { Ability } from '@quorvelane/domain/permissions';
import { useRouter } from 'expo-router';
import Banknote from 'lucide-react-native/icons/banknote';
import Contact from 'lucide-react-native/icons/contact';
import Pencil from 'lucide-react-native/icons/pencil';
import PiggyBank from 'lucide-react-native/icons/piggy-bank';
import Trash2 from 'lucide-react-native/icons/trash-2';
import { useMemo } from 'react';
import type { ButtonAction } from '#/components/Button';
import type { IconComponent } from '#/components/Icon';
import { NEW_APPOINTMENT } from '#/records/appointments/newAppointment';
import {
  useBookOnCalendar,
  useIsBookOnCalendarUseful,
} from '#/records/appointments/patientAppointments/bookOnCalendar';
import { useAssignableAppointmentDoctor } from '#/records/appointments/patientAppointments/useAssignableAppointmentDoctor';
import { DentalProthesis } from '#/records/labs/DentalProthesis';
import { ADD_LAB_WORK_LABEL } from '#/records/labs/TreatmentLabWorkList';
import type { TreatmentPaymentState } from '#/records/money/treatmentPaymentState';
import { CONVERT_OVERPAYMENT_LABEL, CREDIT_DEPOSIT_ABILITY } from '#/records/payments/overpayment/overpaymentAbilities';
import { TAKE_PAYMENT_LABEL } from '#/records/payments/takePayment';
import { treatmentTransactionAbility, useGateAbility } from '#/records/treatments/transactionGates';
import { labWorkAbilities, treatmentWriteAbilities } from '#/records/treatments/treatmentAbilities';
import type { PageTreatment } from './pageTreatment';
import { useTreatmentActionHandles } from './TreatmentActionHandles';
import { useTreatmentBill } from './useTreatmentBill';

export type TreatmentAction = {
  id: 'payment' | 'appointment' | 'lab-work' | 'edit' | 'go-to-patient' | 'delete';
  label: string;
  icon: IconComponent;
  /**
   * Classes for the element around the icon. The edit action uses them to mirror its pencil in
   * right-to-left layouts.
   */
  iconWrapperClassName?: string;
  actionType: ButtonAction;
  /** The one action that the page is mainly there for. */
  isMain?: boolean;
  isDestructive?: boolean;
  /** Checked by the component that shows the action. */
  ability: Ability;
  onPress: () => void;
  /** Books the appointment in the calendar, among the others; absent where the calendar is on the screen already. */
  onBookOnCalendar?: () => void;
};

/**
 * Leaves out onPress, because paymentOf is a plain function without access to the handles. The
 * hook adds startPayment to whichever payment comes back.
 */
type Payment = Pick<TreatmentAction, 'id' | 'label' | 'icon' | 'actionType' | 'isMain' | 'ability'>;

/** The payment that a treatment still needs; undefined when it is paid in full, which the figures say. */
const paymentOf = (state: TreatmentPaymentState | undefined, isOwn: boolean): Payment | undefined => {
  // The state is also undefined while it is being read and for members who may not read it. The
  // payment action is then missing, and joins the front of the list once a state arrives.
  if (!state || state.state === 'fully-paid') return undefined;
  // Both kinds share one id, so whoever looks the action up by id finds it before and after the
  // treatment becomes overpaid.
  const id = 'payment';
  // With a price of 100, 130 paid leads to converting the surplus, and 0 paid to taking a payment.
  // Only the latter is the main action, and only its ability depends on whose treatment it is.
  return state.state === 'overpaid'
    ? { id, label: CONVERT_OVERPAYMENT_LABEL, icon: PiggyBank, actionType: 'warning', ability: CREDIT_DEPOSIT_ABILITY }
    : {
        id,
        label: TAKE_PAYMENT_LABEL,
        icon: Banknote,
        actionType: 'positive',
        isMain: true,
        ability: treatmentTransactionAbility(isOwn, 'add'),
      };
};

type Options = { treatment: PageTreatment; canGoToPatient: boolean };

/** What one can do with a treatment, in the order in which it is offered. */
export const useTreatmentActions = ({ treatment, canGoToPatient }: Options): TreatmentAction[] => {
  const router = useRouter();
  const { isOwn, patient_profile_id: patientId } = treatment;
  const { state } = useTreatmentBill(treatment);
  const { appointment, labWork, edit, startPayment, requestDelete } = useTreatmentActionHandles();
  // The memo below depends on these functions rather than on the handle objects, so a new handle
  // object with the same function does not rebuild the list.
  const [book, addLabWork, openForm] = [appointment.open, labWork.open, edit.open];
  const bookOnCalendar = useBookOnCalendar();
  const isCalendarElsewhere = useIsBookOnCalendarUseful();
  const doctorId = useAssignableAppointmentDoctor(treatment.assigned_organization_member_id);
  // This ability comes from a hook, so it has to be worked out here and not inside the memo,
  // unlike the abilities for editing and deleting.
  const labWorkAbility = useGateAbility(labWorkAbilities(isOwn).add);
  // Memoized because paymentOf returns a new object on each call, which would otherwise make the
  // list below new on every render.
  const payment = useMemo(() => paymentOf(state, isOwn), [state, isOwn]);
  // The order of the entries is the order on the screen. Without a patient there is neither
  // booking on the calendar nor a way to the patient's page, but a plain appointment can still be
  // opened. Whatever an entry reads must be among the dependencies, or its handler keeps working
  // with old values.
  return useMemo(
    () => [
      ...(payment ? [{ ...payment, onPress: startPayment }] : []),
      {
        ...NEW_APPOINTMENT,
        id: 'appointment',
        actionType: 'primary',
        onPress: book,
        onBookOnCalendar:
          isCalendarElsewhere && patientId
            ? () => bookOnCalendar({ patientId, treatmentId: treatment.id, doctorId })
            : undefined,
      },
      {
        id: 'lab-work',
        label: ADD_LAB_WORK_LABEL,
        icon: DentalProthesis,
        actionType: 'primary',
        ability: labWorkAbility,
        onPress: addLabWork,
      },
      {
        id: 'edit',
        label: 'تعديل',
        icon: Pencil,
        iconWrapperClassName: 'rtl:-scale-x-100',
        actionType: 'secondary',
        ability: treatmentWriteAbilities(isOwn).edit,
        onPress: openForm,
      },
      ...(patientId && canGoToPatient
        ? [
            {
              id: 'go-to-patient',
              label: 'الذهاب إلى صفحة المريض',
              icon: Contact,
              actionType: 'secondary',
              ability: { on: 'patients', action: 'view' },
              // The condition above makes sure of a patientId. The closure keeps that value, which
              // is why patientId is a dependency of the list.
              onPress: () => router.push({ pathname: '/patients/[patientId]', params: { patientId } }),
            } as const,
          ]
        : []),
      {
        id: 'delete',
        label: 'حذف المعالجة',
        icon: Trash2,
        actionType: 'negative',
        isDestructive: true,
        ability: treatmentWriteAbilities(isOwn).delete,
        onPress: requestDelete,
      },
    ],
    [
      router,
      patientId,
      isOwn,
      payment,
      canGoToPatient,
      labWorkAbility,
      startPayment,
      book,
      addLabWork,
      openForm,
      requestDelete,
      bookOnCalendar,
      isCalendarElsewhere,
      treatment.id,
      doctorId,
    ],
  );
};
