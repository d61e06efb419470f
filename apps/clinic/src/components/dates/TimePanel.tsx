/*
 * Lets people set a time by dial, by arrow keys or by the actions of a screen reader. `TimePanel`
 * holds only which part is being set; the time itself is the parent's, and each change goes
 * through `change`, which sends a whole new time. Completing the hour dial leads on to the
 * minutes, and completing the minute dial calls `onComplete`. The hour is kept as 0 to 23
 * throughout, and the 12-hour form exists only in what is displayed and on the dial.
 */
import { useState } from 'react';
import { Pressable, View } from 'react-native';
import { useLocale } from '#/library/locale/LocaleProvider';
import { mergeClasses } from '#/utils/mergeClasses';
import type { PlainTime } from '#/utils/plainDates';
import { Button, ButtonText } from '../Button';
import { useBackInLayer } from '../layers/backHandlers';
import { Text } from '../Text';
import { useIsLow, useIsTouch } from '../viewport';
import { usePickerWidth } from './CalendarPanel';
import { CircularPickerV2 } from './CircularPickerV2';
import { chooseHour, hourOnDial } from './dial';

/**
 * For hours, `value` is the hour of the whole day from 0 to 23, also where the dial shows only 12.
 */
type DialProps = { value: number; onChange: (value: number) => void; onComplete?: () => void; size: number };

/** The hours on a dial: all 24 on two rings, or 12 on one, beside which `AMPMPicker` chooses the half of the day. */
export function CircularHourPicker({ value, onChange, ...dial }: DialProps) {
  const { datePickerFormatters, numberFormatter } = useLocale();
  const is24Hour = datePickerFormatters.is24HourFormat;
  // Splits the hour into a place on the dial and a ring; `chooseHour` turns them back into an
  // hour. It also gets the current hour, since a place on a 12-hour dial does not tell the half of
  // the day. That dial's place 0 is labelled 12.
  const { position, isInner } = hourOnDial(value, is24Hour);
  return (
    <CircularPickerV2
      label="الساعة"
      value={position}
      isInnerValue={isInner}
      segments={12}
      interval={1}
      innerSegments={is24Hour ? 12 : 0}
      formatLabel={(at) => numberFormatter.format(!is24Hour && at === 0 ? 12 : at)}
      formatInnerLabel={(at) => numberFormatter.format(at + 12)}
      onChange={(at, isOnInner) => onChange(chooseHour({ position: at, isInner: isOnInner, is24Hour, hour: value }))}
      {...dial}
    />
  );
}

export function MinutePicker(props: DialProps) {
  const { numberFormatter } = useLocale();
  return (
    <CircularPickerV2 label="الدقيقة" segments={60} interval={5} formatLabel={numberFormatter.format} {...props} />
  );
}

/** Before noon or after it. */
export function AMPMPicker({ hour, onChange }: { hour: number; onChange: (hour: number) => void }) {
  const { getPeriodText } = useLocale().datePickerFormatters;
  // Each button stands for a full hour, not merely a half of the day: at 15 they carry 3 and 15,
  // at 0 they carry 0 and 12. Pressing the other one thus moves the time by twelve hours and keeps
  // the place on the dial.
  const half = (of: number, part: 'first' | 'last') => (
    <Button
      part={part}
      size="sm"
      variant="outline"
      action="secondary"
      aria-pressed={hour === of}
      className={mergeClasses(hour === of && 'bg-primary-100')}
      onPress={() => onChange(of)}
    >
      <ButtonText>{getPeriodText(of)}</ButtonText>
    </Button>
  );
  return (
    <View className="flex-row">
      {half(hour % 12, 'first')}
      {half((hour % 12) + 12, 'last')}
    </View>
  );
}

type Props = { value: PlainTime; onChange: (time: PlainTime) => void; onComplete?: () => void };

/** A time of day: first its hour, then its minute. */
export function TimePanel({ value: time, onChange, onComplete }: Props) {
  const { numberFormatter, datePickerFormatters } = useLocale();
  const [part, setPart] = useState<'hour' | 'minute'>('hour');
  // While the minutes are shown, going back returns to the hour first.
  useBackInLayer('clock', part === 'minute', () => setPart('hour'));
  // On a phone that lies on its side there is room beside the dial, but not above it.
  const isLow = useIsLow();
  // A mouse needs less than a finger, and below a field in the middle of a window there is no room for more.
  const upright = useIsTouch() ? 280 : 240;
  // The dial never exceeds the width of the picker: on an upright touch screen with a width of
  // 260, the 280 is cut to 260.
  const size = Math.min(isLow ? 184 : upright, usePickerWidth());
  const { is24HourFormat } = datePickerFormatters;
  // In 12-hour form 15 becomes 3, while 0 and 12 both leave a remainder of 0, which `|| 12` turns
  // into 12.
  const hourText = numberFormatter.format(is24HourFormat ? time.hour : time.hour % 12 || 12);
  // Padded with the locale's own zero, so that a minute of 5 gets two digits of the same script.
  const minuteText = numberFormatter.format(time.minute).padStart(2, numberFormatter.format(0));
  // Every change sets the seconds to 0 and keeps the part that was not changed.
  const change = (changed: { hour?: number; minute?: number }) => onChange(time.with({ second: 0, ...changed }));

  // Draws one of the two numbers as a button that selects its part and can also be stepped up or
  // down.
  const figure = (of: 'hour' | 'minute', text: string, label: string) => {
    const step = (by: number) => {
      // Stepping a number selects it as well, so the dial shows the part that is being changed.
      setPart(of);
      const count = of === 'hour' ? 24 : 60;
      // Adding `count` before the remainder keeps the result from going negative: hour 0 stepped
      // down is (0 - 1 + 24) % 24 = 23. Minute 59 stepped up becomes 0, and the hour is not
      // carried.
      change({ [of]: (time[of] + by + count) % count });
    };
    const keyboard = {
      onKeyDown: (press: { key: string; preventDefault: () => void }) => {
        // Other keys find no entry and keep their usual effect, such as Tab moving on. For the two
        // arrows that effect, scrolling, is suppressed.
        const by = { ArrowUp: 1, ArrowDown: -1 }[press.key];
        if (!by) return;
        press.preventDefault();
        step(by);
      },
    };
    return (
      // The arrow keys change the number: the dial is for fingers and mice only.
      <View {...keyboard}>
        <Pressable
          role="button"
          aria-label={`${label}: ${text}`}
          aria-pressed={part === of}
          accessibilityActions={[{ name: 'increment' }, { name: 'decrement' }]}
          onAccessibilityAction={({ nativeEvent }) => step(nativeEvent.actionName === 'increment' ? 1 : -1)}
          onPress={() => setPart(of)}
          className={mergeClasses(
            'h-12 min-w-14 items-center justify-center rounded-md px-2',
            part === of && 'bg-primary-100',
          )}
        >
          <Text className="font-num-bold text-2xl">{text}</Text>
        </Pressable>
      </View>
    );
  };
  return (
    <View className={mergeClasses('items-center gap-3 pb-2', isLow && 'flex-row justify-center')}>
      <View className={mergeClasses('items-center gap-3', !isLow && 'flex-row')}>
        <View className="flex-row items-center [direction:ltr]">
          {figure('hour', hourText, 'الساعة')}
          <Text className="text-2xl">:</Text>
          {figure('minute', minuteText, 'الدقيقة')}
        </View>
        {!is24HourFormat && <AMPMPicker hour={time.hour} onChange={(hour) => change({ hour })} />}
      </View>
      {part === 'hour' ? (
        <CircularHourPicker
          value={time.hour}
          size={size}
          onChange={(hour) => change({ hour })}
          onComplete={() => setPart('minute')}
        />
      ) : (
        <MinutePicker
          value={time.minute}
          size={size}
          onChange={(minute) => change({ minute })}
          onComplete={onComplete}
        />
      )}
    </View>
  );
}
