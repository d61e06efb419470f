/*
 * Builds the right-click or long-lived menu parts for an appointment's block: links to its patient
 * and treatment first, then the status items shared with the other menus. The outer component
 * renders only the trigger and hands the remaining props to the items, which gather permissions,
 * the page now shown and the actions. Choosing a status goes through `change` to `changeStatus`,
 * while cancelling first passes through `askToCancel` and reaches `change` once confirmed. No
 * status is kept here, so the menu follows `currentStatus` alone.
 */
import type { Ability } from '@quorvelane/domain/permissions';
import { type Href, useRouter } from 'expo-router';
import ClipboardList from 'lucide-react-native/icons/clipboard-list';
import UserRound from 'lucide-react-native/icons/user-round';
import type { ReactNode } from 'react';
import { menuParts } from '#/components/layers/MenuParts';
import { type ContextTriggerProps, ResponsiveContextMenu } from '#/components/layers/ResponsiveMenu';
import { useCan } from '#/library/permissions/useCan';
import { usePatientId } from '#/records/patients/PatientIdProvider';
import { useImpliedTreatmentId } from '#/records/treatments/impliedContext';
import { treatmentReadAbility, useIsOwnDoctor } from '#/records/treatments/treatmentAbilities';
import { useOpenPatient } from '#/records/treatments/workspace/useOpenPatient';
import { useOpenTreatmentInMiniApp } from '#/records/treatments/workspace/useOpenTreatmentInMiniApp';
import type { AppointmentStatus, AppointmentWindow } from '../appointmentStatus';
import { AppointmentStatusItems } from './AppointmentStatusItems';
import { useAppointmentActions } from './useAppointmentActions';

type ItemsProps = {
  appointmentId: string;
  currentStatus: AppointmentStatus;
  appointment: AppointmentWindow;
  treatmentPatientProfileId: string | null;
  treatmentId: string | null;
  /** The membership that the treatment is assigned to. */
  treatmentAssigneeMemberId: string | null;
  /** The membership of whoever changes the status. */
  changedByMemberId: string | null;
  /** The right that cancelling and restoring need. */
  cancelOrRestoreAbility: Ability;
  /** Items that follow the one for cancelling. */
  children?: ReactNode;
};

/**
 * Whatever is added to `ItemsProps` reaches the items through the rest props, so the outer
 * component needs no change for it.
 */
type Props = ItemsProps & { about?: string; trigger: (props: ContextTriggerProps) => ReactNode };

/** The context menu of an appointment's block. */
export const AppointmentStatusContextMenu = ({ about, trigger, ...appointment }: Props) => (
  <ResponsiveContextMenu label="خيارات الموعد" about={about} trigger={trigger}>
    <AppointmentMenuItems {...appointment} />
  </ResponsiveContextMenu>
);

const { Item, Icon, Label, Separator } = menuParts;

/** A component of its own, whose hooks run only once the menu is open: a calendar has hundreds of blocks. */
export function AppointmentMenuItems({
  appointmentId,
  currentStatus,
  appointment,
  treatmentPatientProfileId: patientId,
  treatmentId,
  treatmentAssigneeMemberId,
  changedByMemberId,
  cancelOrRestoreAbility,
  children,
}: ItemsProps) {
  const { changeStatus, askToCancel } = useAppointmentActions({ appointmentId, changedByMemberId });
  const isOwnDoctor = useIsOwnDoctor();
  // The right to read depends on whose treatment it is, so the assignee is compared with the
  // viewer before the ability is built.
  const canSeeTreatment = useCan(treatmentReadAbility(isOwnDoctor(treatmentAssigneeMemberId))).ok;
  const router = useRouter();
  const openTreatment = useOpenTreatmentInMiniApp();
  const shownPatientId = usePatientId();
  const shownTreatmentId = useImpliedTreatmentId();
  const openPatient = useOpenPatient();
  // A link is left out when it would lead to where the user already is. On the page of patient
  // 'somebody' with no treatment shown, only the treatment is offered; with a treatment shown, the
  // patient's own page is offered again, since it is then a different place.
  const pages = [
    {
      id: 'open-patient',
      label: 'فتح صفحة المريض',
      icon: UserRound,
      open: () => patientId && openPatient(patientId),
      isOffered: patientId && (patientId !== shownPatientId || shownTreatmentId),
    },
    {
      id: 'open-treatment',
      label: 'فتح المعالجة',
      icon: ClipboardList,
      // Without a mini app to open it in, or without a patient, the route is used:
      // '/patients/somebody/treatments/crown', or '/treatments/crown' if the patient is null.
      open: () =>
        openTreatment && patientId
          ? openTreatment(treatmentId, patientId)
          : router.push(`${patientId ? `/patients/${patientId}` : ''}/treatments/${treatmentId}` as Href),
      isOffered: treatmentId && treatmentId !== shownTreatmentId && canSeeTreatment,
    },
  ].filter(({ isOffered }) => isOffered);
  // The checked status can be pressed too, and must not be written again. The promise can be
  // dropped because `changeStatus` reports its own failures.
  const change = (status: AppointmentStatus) => {
    if (status !== currentStatus) void changeStatus(currentStatus, status);
  };
  return (
    <>
      {pages.map(({ open, label, icon, id }) => (
        <Item key={id} textValue={label} onPress={open} testID={id}>
          <Icon as={icon} />
          <Label>{label}</Label>
        </Item>
      ))}
      {pages.length > 0 && <Separator />}
      <AppointmentStatusItems
        status={currentStatus}
        appointment={appointment}
        cancelOrRestoreAbility={cancelOrRestoreAbility}
        onChange={change}
        onCancel={() => void askToCancel(() => change('cancelled'))}
      >
        {children}
      </AppointmentStatusItems>
    </>
  );
}
