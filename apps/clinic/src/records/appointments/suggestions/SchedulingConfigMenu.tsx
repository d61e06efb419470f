/*
 * Draws the button and the layer in which the user sets what suggested appointment times go by:
 * the part of the day that patient and doctor prefer, and what is taken into account. The controls
 * work on the shared `schedulingConfig$`, from which `SuggestStartTimes` takes the terms of its
 * search. A preferred period is also stored for the patient or doctor in the surrounding form, if
 * the viewer may do so. Both ids are read with `useFormValue`, so the menu has to stand within
 * that form.
 */
import type { Observable } from '@legendapp/state';
import { useValue } from '@legendapp/state/react';
import Settings2 from 'lucide-react-native/icons/settings-2';
import { View } from 'react-native';
import { Button, ButtonIcon } from '#/components/Button';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { ResponsiveLayer } from '#/components/layers/ResponsiveLayer';
import { Text } from '#/components/Text';
import { tellFailure } from '#/components/tellFailure';
import { useCan, useCanAll } from '#/library/permissions/useCan';
import { viewerMemberId$ } from '#/library/permissions/viewerMember';
import { appointmentAbilityFor } from '../appointmentAbilities';
import { useUpdateDoctorDayPeriod, useUpdatePatientDayPeriod } from '../scheduling/preferences/dayPeriodPreferences';
import {
  considerExternalEvents$,
  considerPrayerTimes$,
  schedulingConfig$,
} from '../scheduling/preferences/schedulingConfig';
import type { DayPeriod, SchedulingConsiderations } from '../scheduling/schedulingConfig';
import { ConsiderationCheckbox } from './ConsiderationCheckbox';
import { DayPeriodPills } from './DayPeriodPills';
import { CONSIDERED_TITLE, useConsiderations } from './useConsiderations';

const TITLE = 'خيارات الاقتراح';

const Caption = ({ text }: { text: string }) => <Text className="font-medium text-sm text-typography-800">{text}</Text>;

type PreferredPeriodProps = {
  label: string;
  period$: Observable<DayPeriod | null>;
  canStore: boolean;
  /** Stores the preference for the next appointments. */
  store: (period: DayPeriod | null) => void;
  testID: string;
};

const PreferredPeriod = ({ label, period$, canStore, store, testID }: PreferredPeriodProps) => (
  <View>
    <Caption text={label} />
    <DayPeriodPills
      label={label}
      period$={period$}
      disabled={!canStore}
      onChange={(period) => {
        // Set before the write starts, so the choice counts for the current suggestions without
        // waiting for storage. `canStore` disables the pills as well; checked again here, it keeps
        // a change that still came through from being stored.
        period$.set(period);
        if (canStore) store(period);
      }}
      testID={testID}
    />
  </View>
);

/**
 * Starts no wait: a failed write is told to the user by `tellFailure`, and `void` drops its
 * result, so that `store` stays synchronous.
 */
const tellUnlessStored = (write: Promise<void>) =>
  void tellFailure('SchedulingConfigMenu', write, 'تعذّر حفظ الوقت المفضّل');

function PatientPeriod() {
  // While no patient is chosen, the `patientId &&` in `store` stops the write: the period then
  // counts for these suggestions but is stored for nobody.
  const patientId = useFormValue<string>('patient_profile_id');
  const { mutateAsync } = useUpdatePatientDayPeriod();
  return (
    <PreferredPeriod
      label="تفضيل وقت المريض"
      period$={schedulingConfig$.patientDayPeriod}
      canStore={useCan({ on: 'patients', action: 'edit' }).ok}
      store={(value) => patientId && tellUnlessStored(mutateAsync({ patientId, value }))}
      testID="cfg-patient-period"
    />
  );
}

function DoctorPeriod() {
  const memberId = useFormValue<string>('assigned_organization_member_id');
  const viewerId = useValue(viewerMemberId$);
  // Both rights are needed, and whose appointments they concern depends on the doctor: if
  // `memberId` is the viewer, the rights to own appointments decide, otherwise those to
  // appointments of others, also when no doctor is chosen.
  const mayStore = useCanAll([
    appointmentAbilityFor('add', memberId, viewerId),
    appointmentAbilityFor('edit', memberId, viewerId),
  ]);
  const { mutateAsync } = useUpdateDoctorDayPeriod();
  return (
    <PreferredPeriod
      label="تفضيل وقت الطبيب"
      period$={schedulingConfig$.doctorDayPeriod}
      canStore={mayStore.ok}
      store={(value) => memberId && tellUnlessStored(mutateAsync({ memberId, value }))}
      testID="cfg-doctor-period"
    />
  );
}

/**
 * A press on one of these two changes the observable here along with its field in
 * `schedulingConfig$`. For a key without an entry, `persisted$` is undefined.
 */
const REMEMBERED: { readonly [Key in keyof SchedulingConsiderations]?: Observable<boolean> } = {
  externalEvents: considerExternalEvents$,
  prayerTimes: considerPrayerTimes$,
};

/**
 * The hook is called inside the JSX, which is allowed because it runs unconditionally on each
 * render.
 */
const Considerations = () => (
  <View role="group" aria-label={CONSIDERED_TITLE} testID="cfg-considerations">
    <Caption text={CONSIDERED_TITLE} />
    {useConsiderations().map(({ key, label }) => (
      <ConsiderationCheckbox
        key={key}
        field$={schedulingConfig$.considerations[key]}
        persisted$={REMEMBERED[key]}
        label={label}
        testID={`cfg-cons-${key}`}
      />
    ))}
  </View>
);

/** The options by which times are suggested. */
export const SchedulingConfigMenu = ({ isDisabled, className }: { isDisabled?: boolean; className?: string }) => (
  <ResponsiveLayer
    title={TITLE}
    isAnchored
    placement="bottom"
    size="xs"
    trigger={(props) => (
      <Button
        {...props}
        size="xs"
        variant="link"
        action="secondary"
        aria-label={TITLE}
        isDisabled={isDisabled}
        testID="scheduling-config-trigger"
        className={className}
      >
        <ButtonIcon as={Settings2} className="size-5" />
      </Button>
    )}
  >
    <View className="max-w-[360px] gap-3">
      <PatientPeriod />
      <DoctorPeriod />
      <View className="h-px bg-outline-200" />
      <Considerations />
    </View>
  </ResponsiveLayer>
);
