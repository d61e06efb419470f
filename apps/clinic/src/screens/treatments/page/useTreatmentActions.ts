import type { Ability } from '@quorvelane/domain/permissions';
import { useRouter } from 'expo-router';
import Contact from 'lucide-react-native/icons/contact';
import Pencil from 'lucide-react-native/icons/pencil';
import { useMemo } from 'react';
import type { ButtonAction } from '../../../components/Button';
import type { IconComponent } from '../../../components/Icon';
import { DentalProthesis } from '../../../records/labs/DentalProthesis';
import { ADD_LAB_WORK_LABEL } from '../../../records/labs/TreatmentLabWorkList';
import { useGateAbility } from '../../../records/treatments/transactionGates';
import { labWorkAbilities, treatmentWriteAbilities } from '../../../records/treatments/treatmentAbilities';
import { useTreatmentActionHandles } from './TreatmentActionHandles';

export type TreatmentAction = {
  id: 'lab-work' | 'edit' | 'go-to-patient';
  label: string;
  icon: IconComponent;
  iconWrapperClassName?: string;
  actionType: ButtonAction;
  /** Who shows the action checks it. */
  ability: Ability;
  onPress: () => void;
};

type Options = {
  patientId: string | null;
  isOwnTreatment: boolean;
  canGoToPatient: boolean;
};

/** What one can do with a treatment, in the order in which it is offered. */
export const useTreatmentActions = ({ patientId, isOwnTreatment, canGoToPatient }: Options): TreatmentAction[] => {
  const router = useRouter();
  const { labWork, edit } = useTreatmentActionHandles();
  const [addLabWork, openForm] = [labWork.open, edit.open];
  const labWorkAbility = useGateAbility(labWorkAbilities(isOwnTreatment).add);
  return useMemo(
    () => [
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
        ability: treatmentWriteAbilities(isOwnTreatment).edit,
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
              onPress: () => router.push({ pathname: '/patients/[patientId]', params: { patientId } }),
            } as const,
          ]
        : []),
    ],
    [router, patientId, isOwnTreatment, canGoToPatient, labWorkAbility, addLabWork, openForm],
  );
};
