/*
 * Lets a user choose which of their external calendars the team sees, the default for calendars
 * linked later and, where member schedules are enabled, whether their other clinics see their
 * working hours. Live queries supply the stored settings, which become the form's initial values.
 * On submit, save splits the form's values again and hands them to submitCalendarSharing, along
 * with whether rows already exist, because that decides between an update and an insert.
 */
import Info from 'lucide-react-native/icons/info';
import { useRef } from 'react';
import { View } from 'react-native';
import { ThemedSuspenseAndErrorBoundary } from '#/components/boundaries/ThemedSuspenseAndErrorBoundary';
import { FORM_ERROR, type FormValues } from '#/components/forms/fieldKit/EnhancedForm';
import { FormField } from '#/components/forms/fieldKit/FormField';
import { Footer, FormLayer } from '#/components/forms/fieldKit/FormLayer';
import { CheckboxField } from '#/components/forms/fieldKit/valueFields';
import { NoticeBox } from '#/components/NoticeBox';
import { Text } from '#/components/Text';
import { useLiveSuspenseQuery, useSystem } from '#/library/data/liveQueries';
import { explainFailure } from '#/library/explainFailure';
import { useTracking } from '#/library/tracking/useTracking';
import { useUser } from '#/library/user/userContext';
import { useIsMemberSchedulesEnabled } from '#/records/schedules/week/useIsMemberSchedulesEnabled';
import { CalendarCheckbox } from '../CalendarCheckbox';
import { NAMELESS_CALENDAR } from '../OwnCalendarsChecklist';
import { type OwnExternalCalendar, useOwnExternalCalendars } from '../useOwnExternalCalendars';
import {
  createBuildAvailabilitySharingQuery,
  createBuildCalendarPreferencesQuery,
} from './createBuildSharingSettingsQueries';
import { submitCalendarSharing } from './submitCalendarSharing';

type Props = { isOpen: boolean; onClose: () => void };

/** The settings of what colleagues see of the user's own calendars and working hours. */
export function CalendarSharingDialog(props: Props) {
  const hasMemberSchedules = useIsMemberSchedulesEnabled();
  // Stays true after the first opening. Until then nothing is mounted and no settings query runs;
  // afterwards the form stays mounted while closed and gets isOpen as false.
  const isWanted = useRef(false);
  isWanted.current ||= props.isOpen;
  if (!isWanted.current) return null;
  // WithAvailability runs one more query and then renders the same form. Both suspend while
  // loading, and the boundary below catches that, so the caller's own content stays on screen.
  const Dialog = hasMemberSchedules ? WithAvailability : SharingForm;
  return (
    <ThemedSuspenseAndErrorBoundary fallbackLoading={false}>
      <Dialog {...props} />
    </ThemedSuspenseAndErrorBoundary>
  );
}

/**
 * isShared is the value in effect, and isStored tells whether a row holds it. For a user who never
 * saved, they are true and false.
 */
type Availability = { isShared: boolean; isStored: boolean };

function WithAvailability(props: Props) {
  const build = createBuildAvailabilitySharingQuery(useUser().userId);
  const [stored] = useLiveSuspenseQuery(build, 'calendar:availability-sharing').data;
  // Sharing is on unless a stored 0 turns it off. No row gives undefined !== 0, so true; enabled 1
  // gives true, and enabled 0 gives false.
  return <SharingForm {...props} availability={{ isShared: stored?.enabled !== 0, isStored: stored !== undefined }} />;
}

/**
 * Without availability, the section on working hours is neither shown nor saved.
 */
function SharingForm({ isOpen, onClose, availability }: Props & { availability?: Availability }) {
  const { userId } = useUser();
  const { db } = useSystem();
  const { trackEvent } = useTracking();
  const calendars = useOwnExternalCalendars();
  const build = createBuildCalendarPreferencesQuery(userId);
  const [preferences] = useLiveSuspenseQuery(build, 'calendar:preferences').data;

  // The two named settings are taken out, and what remains is one entry per calendar id. For
  // example, { futureCalendars: true, shareAvailabilityAcrossOrgs: false, work: true } leaves {
  // work: true } as calendarVisibility. Any further field added to this form must be taken out
  // here too, or it would pass for a calendar.
  const save = async ({ futureCalendars, shareAvailabilityAcrossOrgs, ...calendarVisibility }: FormValues) => {
    // Undefined without availability, which makes submitCalendarSharing leave the stored setting
    // alone; otherwise a plain boolean.
    const sharesHours = availability && Boolean(shareAvailabilityAcrossOrgs);
    try {
      await submitCalendarSharing(db, {
        userId,
        futureCalendars: Boolean(futureCalendars),
        calendarVisibility,
        ownCalendarIds: calendars.map(({ id }) => id),
        hasExistingPreferences: preferences !== undefined,
        shareAvailabilityAcrossOrgs: sharesHours,
        hasExistingAvailabilitySharing: availability?.isStored ?? false,
      });
    } catch (error) {
      // Handed to the form as its error instead of being thrown. Returning here also skips the
      // tracking below.
      return { [FORM_ERROR]: explainFailure(error, 'حدث خطأ أثناء حفظ الإعدادات') };
    }
    // Tracks a change of the value, not each save: true to true sends nothing. Without
    // availability both sides are undefined, so nothing is sent either.
    if (sharesHours !== availability?.isShared) trackEvent('schedule:sharing_changed', { enabled: sharesHours });
    return undefined;
  };

  return (
    <FormLayer
      title="تعديل إعدادات المشاركة"
      testID="calendar-sharing"
      isOpen={isOpen}
      onClose={onClose}
      wrapperProps={{
        initialValues: {
          ...Object.fromEntries(calendars.map(({ id, visibility }) => [id, visibility === 'team'])),
          futureCalendars: preferences?.default_calendar_visibility === 'team',
          ...(availability && { shareAvailabilityAcrossOrgs: availability.isShared }),
        },
        // A calendar that is linked meanwhile must not tick again those that somebody hides from the team.
        keepDirtyOnReinitialize: true,
        onSubmit: save,
      }}
      footer={<Footer onClose={onClose} />}
    >
      <View className="gap-3">
        <Text className="text-sm">اختر التقاويم الخارجيّة التي تريد مشاركتها مع بقيّة أعضاء الفريق.</Text>
        <NoticeBox tone="info" icon={Info}>
          سيرى الأعضاء أوقات كل موعد وحالتك (مشغول أو مُتاح) فقط، ولن يروا عنوان أو ملاحظات الموعد.
        </NoticeBox>
        {calendars.length > 0 && (
          <View className="flex-row flex-wrap">
            {calendars.map((calendar) => (
              <View key={calendar.id} className="w-1/2">
                <CalendarField {...calendar} />
              </View>
            ))}
          </View>
        )}
        <View className="h-px bg-outline-200" />
        <CheckboxField<FormValues>
          name="futureCalendars"
          label="أيّة تقاويم خارجيّة تُضاف في المستقبل"
          isValidatable={false}
        />
      </View>
      {availability && <AvailabilitySection />}
    </FormLayer>
  );
}

/**
 * The calendar's id is the field's name, which ties the tick to its entry in initialValues and to
 * the keys that save collects.
 */
const CalendarField = ({ id, name, color }: OwnExternalCalendar) => (
  <FormField<FormValues, boolean>
    name={id}
    label={name || `(${NAMELESS_CALENDAR})`}
    isLabelHidden
    isValidatable={false}
  >
    {({ value, onChange, onBlur, isReadOnly, label }) => (
      <CalendarCheckbox
        label={label}
        isNameless={!name}
        colors={[color]}
        isChecked={Boolean(value)}
        isDisabled={isReadOnly}
        onChange={onChange}
        onBlur={onBlur}
      />
    )}
  </FormField>
);

/**
 * The field name below must match the key that save takes out of the form's values.
 */
const AvailabilitySection = () => (
  <View className="mt-4 gap-3 border-outline-200 border-t pt-4">
    <Text role="heading" className="font-semibold text-sm">
      مشاركة دوامك مع العيادات الأخرى
    </Text>
    <NoticeBox tone="info" icon={Info}>
      هذه المشاركة مُفعّلة افتراضيًا: أوقات دوامك في هذه العيادة تُشارَك مع العيادات الأخرى التي تعمل فيها ما لم توقفها
      بنفسك. ولا يرى زملاؤك هناك سوى فترات ارتباط — أيّام دوامك وأوقاته فقط — دون اسم هذه العيادة ولا اسم المريض ولا أيّ
      تفصيل آخر. الغرض منها أن يتجنّبوا حجز مواعيد تتعارض مع دوامك هنا. ألغِ تحديد الخيار أدناه لإيقاف المشاركة في أي وقت.
    </NoticeBox>
    <CheckboxField<FormValues>
      name="shareAvailabilityAcrossOrgs"
      label="مشاركة أوقات دوامي مع العيادات الأخرى التي أعمل فيها"
      isValidatable={false}
    />
  </View>
);
