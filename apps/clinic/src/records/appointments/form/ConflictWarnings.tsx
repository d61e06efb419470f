import { observable } from '@legendapp/state';
import { useValue } from '@legendapp/state/react';
import { MINUTE_MS } from '@quorvelane/domain/durations';
import TriangleAlert from 'lucide-react-native/icons/triangle-alert';
import { type ReactNode, useEffect, useState } from 'react';
import { useForm } from 'react-final-form';
import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { useFormWarning } from '#/components/forms/fieldKit/formWarnings';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { NoticeBox } from '#/components/NoticeBox';
import { ResponsiveHorizontalScrollView } from '#/components/pills/ResponsiveHorizontalScrollView';
import { radioKeys } from '#/components/radioKeys';
import { Text } from '#/components/Text';
import { useIsTouch } from '#/components/viewport';
import { useLocale } from '#/library/locale/LocaleProvider';
import { isSameContent } from '#/utils/isSameContent';
import { noonOf, type PlainDate, type PlainTime, toPlainDate } from '#/utils/plainDates';
import { useAppointmentConflicts } from '../scheduling/context/useAppointmentConflicts';
import { schedulingConfig$ } from '../scheduling/preferences/schedulingConfig';
import type { SchedulingConflict, SlotSuggestion } from '../scheduling/schedulingContext';
import { chooseStart } from '../suggestions/chooseStart';
import { startText } from '../suggestions/startText';
import { useAreBookingsKnown } from '../useAreBookingsKnown';
import { type AppointmentFormValues, minutesOf, startPartsToISO } from './appointmentValues';
import { conflictText } from './conflictText';
import { relevantConflicts } from './relevantConflicts';

const useSlot = () => {
  const { initialValues: stored = {} } = useForm<AppointmentFormValues>().getState();
  const id = useFormValue<string>('id');
  const date = useFormValue<PlainDate>('starts_at_date') ?? null;
  const time = useFormValue<PlainTime>('starts_at_time') ?? null;
  const duration_hours = useFormValue<number>('duration_hours');
  const duration_minutes = useFormValue<number>('duration_minutes');
  const startsAtISO = startPartsToISO(date, time);
  // A visit that has begun, and whose start is unchanged, needs no other time.
  const hasBegun =
    Boolean(id && startsAtISO && Date.parse(startsAtISO) < Date.now()) &&
    startsAtISO === startPartsToISO(stored.starts_at_date, stored.starts_at_time);
  return {
    date,
    slot: {
      id,
      startsAtISO: hasBegun ? null : startsAtISO,
      durationMinutes: minutesOf({ duration_hours, duration_minutes }),
      patientId: useFormValue<string>('patient_profile_id'),
      doctorId: useFormValue<string>('assigned_organization_member_id'),
      chairId: useFormValue<string>('assigned_chair_id'),
    },
  };
};

type Alternatives = {
  /** For which day the appointment is planned. */
  date: PlainDate;
  alternatives: readonly SlotSuggestion[];
};

/** Those of the open form. Only its warnings write them, and clear them when they go. */
const alternatives$ = observable<Alternatives | null>(null);

/** Says what speaks against the chosen time, and offers others. The appointment can be saved all the same. */
export function ConflictWarnings() {
  const { date, slot } = useSlot();
  const result = useAppointmentConflicts(slot, { considerations: useValue(schedulingConfig$.considerations) });
  // While another time is checked, the former result stays: the box doesn't vanish and move what is below it.
  const [shown, setShown] = useState(result);
  if (result.isReady && shown !== result) setShown(result);
  const startSetAt = useMinuteOfChange(slot.startsAtISO);
  const { values, initialValues: stored = {} } = useForm<AppointmentFormValues>().getState();
  const conflicts = slot.startsAtISO
    ? relevantConflicts(shown.conflicts, {
        isStored: Boolean(slot.id),
        startSetAt,
        startsAt: Date.parse(slot.startsAtISO),
        isChanged: (...names) => names.some((name) => !isSameContent(values[name], stored[name])),
      })
    : [];
  const locale = useLocale();
  // A new device may download for long, and nobody waits for that.
  const isPending = useAreBookingsKnown() && result.isPending;
  useFormWarning(conflicts.map((conflict) => conflictText(conflict, locale)).join(' '), isPending);
  const hasConflicts = conflicts.length > 0;
  const { alternatives } = shown;
  useEffect(() => {
    alternatives$.set(date && hasConflicts ? { date, alternatives } : null);
    return () => alternatives$.set(null);
  }, [date, hasConflicts, alternatives]);
  const isTouch = useIsTouch();
  if (!date || !hasConflicts) return null;
  return (
    <ConflictNotice conflicts={conflicts}>
      {isTouch && <AlternativeTimes date={date} alternatives={alternatives} />}
    </ConflictNotice>
  );
}

/**
 * With a mouse and a keyboard, the other times are drawn below the form's last field, but come before its first one in
 * the order of Tab: that leads from one field to the next, and from the last one to saving. A space or Enter there would
 * move the visit.
 */
export function ConflictAlternatives() {
  const offered = useValue(alternatives$);
  if (useIsTouch() || !offered) return null;
  return (
    <View className="order-1">
      <AlternativeTimes {...offered} />
    </View>
  );
}

const thisMinute = () => Math.floor(Date.now() / MINUTE_MS) * MINUTE_MS;

/** The minute in which the value last changed. */
const useMinuteOfChange = (value: string | null) => {
  const [since, setSince] = useState(() => ({ value, minute: thisMinute() }));
  if (since.value === value) return since.minute;
  const changed = { value, minute: thisMinute() };
  setSince(changed);
  return changed.minute;
};

type NoticeProps = { conflicts: readonly SchedulingConflict[]; children?: ReactNode };

export function ConflictNotice({ conflicts, children }: NoticeProps) {
  const locale = useLocale();
  return (
    <NoticeBox
      role="status"
      testID="conflict-warnings"
      tone="warning"
      icon={TriangleAlert}
      className="items-start px-3 py-2.5"
    >
      <View className="gap-2">
        <View>
          {conflicts.map((conflict) => (
            <Text key={conflict.kind} className="font-medium text-sm text-warning-800">
              {conflictText(conflict, locale)}
            </Text>
          ))}
        </View>
        {children}
      </View>
    </NoticeBox>
  );
}

export function AlternativeTimes({ date, alternatives }: Alternatives) {
  const form = useForm<AppointmentFormValues>();
  const locale = useLocale();
  if (alternatives.length === 0) return null;
  return (
    <ResponsiveHorizontalScrollView
      role="group"
      aria-label="أوقات بديلة"
      // To the edge of the box, with room for fingers above and below.
      wrapperClassName="-my-2 -me-3 w-auto"
      className="items-center gap-2 py-2 pe-3"
      ground="from-warning-100"
      testID="conflict-alternatives"
      {...radioKeys({ isChosenAtOnce: false, role: 'button' })}
    >
      <Text className="text-warning-800 text-xs">أوقات بديلة</Text>
      {alternatives.map(({ start }, index) => {
        const mode = toPlainDate(new Date(start)).equals(date) ? 'times' : 'datetimes';
        return (
          <Button
            key={start}
            size="xs"
            variant="outline"
            hitSlop={8}
            tabIndex={index === 0 ? 0 : -1}
            className="min-h-7 rounded-full border-warning-300 bg-background-0 py-0.5"
            testID={`conflict-alternative-${start}`}
            onPress={() => chooseStart(form, start, 'datetimes')}
          >
            <ButtonText>{startText(locale, { start, mode, seenFrom: noonOf(date) })}</ButtonText>
          </Button>
        );
      })}
    </ResponsiveHorizontalScrollView>
  );
}
