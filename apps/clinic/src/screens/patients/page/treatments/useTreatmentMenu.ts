/*
 * Puts together the row menu of a treatment from the money actions of useTreatmentMoney and the
 * entries for editing, lab work and discounts. Each entry depends on the doctor the treatment is
 * assigned to, because rights can differ between a member's own treatments and those of others.
 */
import BadgePercent from 'lucide-react-native/icons/badge-percent';
import Pencil from 'lucide-react-native/icons/pencil';
import { useCallback } from 'react';
import type { MenuAction } from '#/components/layers/ActionsMenu';
import { DentalProthesis } from '#/records/labs/DentalProthesis';
import { ADD_LAB_WORK_LABEL } from '#/records/labs/TreatmentLabWorkList';
import type { PatientTreatmentRow } from '#/records/treatments/list/patientTreatmentRow';
import type { useTreatmentMoney } from './useTreatmentMoney';
import type { useTreatmentRowRights } from './useTreatmentRowRights';

type Treatment = PatientTreatmentRow;
/**
 * The types are taken from the hooks that supply these values, so a change to their signatures
 * shows up here at compile time.
 */
type Options = Pick<ReturnType<typeof useTreatmentMoney>, 'paymentOf' | 'deletionOf'> & {
  rights: ReturnType<typeof useTreatmentRowRights>;
  onEdit: (treatment: Treatment) => void;
  onOrderLabWork: (treatment: Treatment) => void;
  /** Starts the selection of treatments for a discount, beginning with this one. */
  onSelect: (treatment: Treatment) => void;
};

/** Returns a function that gives the menu entries of a treatment, as far as the member's rights go. */
export const useTreatmentMenu = ({ rights, paymentOf, deletionOf, onEdit, onOrderLabWork, onSelect }: Options) =>
  useCallback(
    (treatment: Treatment): MenuAction[] => {
      const { amount, assigned_organization_member_id: doctorId } = treatment;
      // The array gives the order of the menu: payment first, deletion last. A refused entry is an
      // empty array and leaves no gap. paymentOf and deletionOf have checked the rights
      // themselves, so they are spread without a condition. A treatment whose amount is null or 0
      // can't start a discount selection, whatever the member's rights.
      return [
        ...paymentOf(treatment),
        ...(rights.canEdit(doctorId)
          ? [
              {
                id: 'edit',
                label: 'تعديل المعالجة',
                icon: Pencil,
                iconWrapperClassName: 'rtl:-scale-x-100',
                onPress: () => onEdit(treatment),
              },
            ]
          : []),
        ...(rights.canAddLabWork(doctorId)
          ? [
              {
                id: 'lab-work',
                label: ADD_LAB_WORK_LABEL,
                icon: DentalProthesis,
                onPress: () => onOrderLabWork(treatment),
              },
            ]
          : []),
        ...(amount && rights.canDiscount(doctorId)
          ? [{ id: 'select', label: 'اختيار معالجات لخصم', icon: BadgePercent, onPress: () => onSelect(treatment) }]
          : []),
        ...deletionOf(treatment),
      ];
    },
    [rights, paymentOf, deletionOf, onEdit, onOrderLabWork, onSelect],
  );
