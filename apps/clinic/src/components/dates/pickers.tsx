import Clock from 'lucide-react-native/icons/clock';
import { type ReactNode, type Ref, useRef, useState } from 'react';
import type { TextInput } from 'react-native';
import type { Weekday } from '#/library/locale/getWeekStartsOn';
import { useLocale } from '#/library/locale/LocaleProvider';
import { clockMoment } from '#/library/locale/timeOfDayTexts';
import {
  momentOf,
  noonOf,
  type PlainDate,
  type PlainDateTime,
  type PlainTime,
  parseTypedDate,
  parseTypedEnd,
  parseTypedTime,
  Temporal,
  type Tense,
} from '#/utils/plainDates';
import { Button, ButtonText } from '../Button';
import { FieldMessage } from '../Field';
import { ResponsiveLayer, type TriggerProps } from '../layers/ResponsiveLayer';
import { SingleQuickActionPills } from '../pills/QuickActionPills';
import { selectOnFocus } from '../selectOnFocus';
import { TextBox } from '../TextBox';
import { useIsTouch } from '../viewport';
import { CalendarPanel } from './CalendarPanel';
import { ChosenMoment } from './ChosenMoment';
import { DateTrigger } from './DateTrigger';
import { TimePanel } from './TimePanel';

export const UNREADABLE_DATE_ERROR = 'لا يوجد تاريخ أو وقت كهذا';

export type DatePickerQuickPill = { label: string; value: (today: PlainDate) => PlainDate };
export const DEFAULT_DATE_PICKER_QUICK_PILLS: readonly DatePickerQuickPill[] = [
  { label: 'اليوم', value: (today) => today },
  { label: 'غدًا', value: (today) => today.add({ days: 1 }) },
  { label: 'بعد أسبوع', value: (today) => today.add({ weeks: 1 }) },
];

type Common<Value> = {
  /** The text input. */
  ref?: Ref<TextInput>;
  value: Value | null;
  onChange: (value: Value | null) => void;
  /**
   * Called with a typed text that can't be parsed, and with an empty one where the value can't be cleared. Forms must not
   * save the former value then. Without this prop it is kept, which suits only what people don't save.
   */
  onUnreadable?: (typed: string) => void;
  onFocus?: () => void;
  onBlur?: () => void;
  label?: string;
  placeholder?: string;
  /** Replaces the usual format of the value in the text input. */
  formatValue?: (value: Value) => string;
  isClearable?: boolean;
  isNarrow?: boolean;
  isDisabled?: boolean;
  isReadOnly?: boolean;
  isInvalid?: boolean;
  isAnchored?: boolean;
  renderTrigger?: (props: TriggerProps & { value: Value | null; isOpen: boolean }) => ReactNode;
  className?: string;
  testID?: string;
};

type DateProps = {
  isDateUnavailable?: (date: PlainDate) => boolean;
  weekStartsOn?: Weekday;
  initialViewValue?: PlainDate;
  quickPills?: readonly DatePickerQuickPill[];
  /** A pill's date is taken at once, and the picker closes. */
  commitPillOnSelect?: boolean;
  /** Tells which year is meant where it is not typed in full. */
  tense?: Tense;
};

type DayProps = DateProps & {
  /** The beginning, where this date is the end of something. */
  start?: PlainDate | null;
};

type FrameProps<Value> = Common<Value> & {
  title: string;
  /** The value in the form in which people type it. */
  text: string;
  /** The value in its readable form. */
  chosen: ReactNode;
  icon?: typeof Clock;
  /** Reads a typed text; `former` was chosen before the typing began. */
  parse: (typed: string, former: Value | null) => Value | null;
  /** Called by the button that ends a choice of several steps, to take what is shown. */
  onDone?: () => void;
  /** The placeholder of the picker's own text input, which touch screens have. */
  typingHint?: string;
  children: (close: () => void) => ReactNode;
};

/** The text that is typed into a picker. Each key calls `onChange`: on phones, "save" doesn't blur the field. */
const useTyping = <Value,>({
  value,
  onChange,
  onUnreadable,
  isClearable,
  parse,
}: Pick<FrameProps<Value>, 'value' | 'onChange' | 'onUnreadable' | 'isClearable' | 'parse'>) => {
  const [draft, setDraft] = useState<{ text: string; isUnreadable: boolean; value: string }>();
  const [known, setKnown] = useState(String(value));
  if (known !== String(value)) {
    setKnown(String(value));
    // Another value has been chosen. A calendar that only turns to a typed date keeps the value as it is.
    if (draft?.value !== String(value)) setDraft(undefined);
  }
  const former = useRef(value);
  if (!draft) former.current = value;

  return {
    draft,
    type: (text: string) => {
      const isEmpty = text.trim() === '';
      const parsed = isEmpty ? null : parse(text, former.current);
      const isUnreadable = isEmpty ? !isClearable && former.current !== null : parsed === null;
      const next = isUnreadable && !onUnreadable ? former.current : parsed;
      setDraft({ text, isUnreadable, value: String(next) });
      if (isUnreadable && onUnreadable) onUnreadable(text);
      else onChange(next);
    },
    /** On blur, a parsed text gives way to the formatted value; any other stays, to be corrected. */
    leave: () => {
      if (!draft?.isUnreadable) setDraft(undefined);
    },
    forget: () => setDraft(undefined),
    clear: () => {
      setDraft(undefined);
      onChange(null);
    },
  };
};

/** What a picker shows: while a typed text stands in place of a value that can't be cleared, still that value. */
const useLatest = <Value,>({ value, isClearable }: Pick<Common<Value>, 'value' | 'isClearable'>) => {
  const latest = useRef(value);
  if (value || isClearable) latest.current = value;
  return latest.current;
};

/** The field and the layer of every picker of dates and times. */
function PickerFrame<Value>({
  ref,
  title,
  text,
  chosen,
  icon,
  label,
  placeholder = title,
  formatValue,
  isAnchored = true,
  renderTrigger,
  onDone,
  typingHint,
  children,
  ...picker
}: FrameProps<Value>) {
  const { value, isInvalid, isClearable, isNarrow, isDisabled, isReadOnly, onFocus, onBlur, className, testID } =
    picker;
  const isTouch = useIsTouch();
  const [isOpen, setIsOpen] = useState(false);
  const { draft, type, leave, forget, clear } = useTyping(picker);
  const close = () => {
    leave();
    setIsOpen(false);
  };
  /** Closes with what was chosen in the picker, in place of a typed text. */
  const finish = () => {
    forget();
    setIsOpen(false);
  };
  const shownText = draft?.text ?? (value && formatValue ? formatValue(value) : text);
  /** The typed text can't be parsed. An erased one is no error yet: another date follows, or is chosen below. */
  const isWrong = draft?.isUnreadable && draft.text.trim() !== '';
  return (
    <ResponsiveLayer
      title={label ?? title}
      size="xs"
      isAnchored={isAnchored}
      placement="bottom right"
      isOpen={isOpen}
      onOpen={() => setIsOpen(true)}
      onClose={close}
      footer={
        onDone && (
          <Button
            className="flex-1"
            // A typed text that can't be parsed waits to be corrected: the picker shows another value than that.
            isDisabled={isWrong}
            onPress={() => {
              onDone();
              finish();
            }}
          >
            <ButtonText>تمّ</ButtonText>
          </Button>
        )
      }
      trigger={(props) =>
        renderTrigger ? (
          renderTrigger({ ...props, value, isOpen })
        ) : (
          <DateTrigger
            ref={props.ref}
            inputRef={ref}
            onPress={props.onPress}
            isOpen={isOpen}
            label={label}
            text={shownText}
            chosen={value && !draft ? chosen : undefined}
            placeholder={placeholder}
            openLabel={title}
            icon={icon}
            onChangeText={type}
            onFocus={onFocus}
            onBlur={() => {
              leave();
              onBlur?.();
            }}
            onClear={clear}
            isInvalid={isInvalid || (draft?.isUnreadable && !picker.onUnreadable)}
            {...{ isClearable, isNarrow, isDisabled, isReadOnly, className, testID }}
          />
        )
      }
    >
      {isTouch && typingHint && (
        <TextBox
          aria-label={`${label ?? title}: ${typingHint}`}
          placeholder={typingHint}
          inputMode="decimal"
          {...selectOnFocus()}
          value={shownText}
          onChangeText={type}
          onBlur={leave}
          // The keyboard goes, and the picker stays open over a text that must be corrected.
          onSubmitEditing={() => {
            leave();
            if (!isWrong) close();
          }}
          isInvalid={isWrong}
          testID={testID && `${testID}-typed`}
        />
      )}
      {isTouch && typingHint && isWrong && <FieldMessage error={UNREADABLE_DATE_ERROR} />}
      {children(finish)}
    </ResponsiveLayer>
  );
}

type PillsProps = Pick<DateProps, 'quickPills' | 'isDateUnavailable'> & {
  value: PlainDate | null;
  onChange: (date: PlainDate) => void;
};

function QuickPills({ quickPills = DEFAULT_DATE_PICKER_QUICK_PILLS, isDateUnavailable, value, onChange }: PillsProps) {
  const today = Temporal.Now.plainDateISO();
  if (quickPills.length === 0) return null;
  const selected = quickPills.find((pill) => value?.equals(pill.value(today)));
  return (
    <SingleQuickActionPills
      ground="from-surface"
      accessibilityLabel="تواريخ سريعة"
      size="xs"
      selectedValue={selected?.label}
      onSelectionChange={(label) => {
        // Pressing the selected pill selects it again: a calendar then goes back to the current hour.
        const pill = quickPills.find((candidate) => candidate.label === label) ?? selected;
        if (pill) onChange(pill.value(today));
      }}
      pills={quickPills.map(({ label, value: dateOf }) => ({
        value: label,
        label,
        disabled: isDateUnavailable?.(dateOf(today)) ?? false,
      }))}
    />
  );
}

/**
 * A date.
 *
 *     <PlainDatePicker label="تاريخ الدفعة" value={date} onChange={setDate} isClearable />
 */
export function PlainDatePicker({
  isDateUnavailable,
  weekStartsOn,
  initialViewValue,
  quickPills,
  commitPillOnSelect = true,
  tense,
  start,
  ...frame
}: Common<PlainDate> & DayProps) {
  const { numericDateFormatter } = useLocale();
  const { value, onChange } = frame;
  const latest = useLatest(frame);
  const allowed = (date: PlainDate | null) => (date && isDateUnavailable?.(date) ? null : date);
  return (
    <PickerFrame
      {...frame}
      title="اختر التاريخ"
      typingHint="يوم/شهر/سنة"
      text={value ? numericDateFormatter.format(noonOf(value)) : ''}
      chosen={<ChosenMoment date={value} isNarrow={frame.isNarrow} />}
      parse={(typed, former) => allowed(parseTypedDate(typed, { tense, start, former: former ?? initialViewValue }))}
    >
      {(close) => (
        <>
          <QuickPills
            quickPills={quickPills}
            isDateUnavailable={isDateUnavailable}
            value={value}
            onChange={(date) => {
              onChange(date);
              if (commitPillOnSelect) close();
            }}
          />
          <CalendarPanel
            value={value}
            initialViewValue={latest ?? initialViewValue}
            isDateUnavailable={isDateUnavailable}
            weekStartsOn={weekStartsOn}
            onChange={(date) => {
              onChange(date);
              close();
            }}
          />
        </>
      )}
    </PickerFrame>
  );
}

/** The time that an empty picker shows. */
const USUAL_TIME = Temporal.PlainTime.from('09:00');

const useParseTime = (start?: PlainTime | null) => {
  const { is24HourFormat } = useLocale().datePickerFormatters;
  return (typed: string, former: { hour: number } | null) => {
    if (is24HourFormat) return parseTypedTime(typed);
    const { hour } = former ?? USUAL_TIME;
    return start ? parseTypedEnd(typed, hour, start) : parseTypedTime(typed, hour);
  };
};

type TimeProps = {
  /** The beginning, where this time is the end of something. */
  start?: PlainTime | null;
};

/** A time of day. */
export function PlainTimePicker({ start, ...frame }: Common<PlainTime> & TimeProps) {
  const { clockFormatter } = useLocale();
  const parseTime = useParseTime(start);
  const { value, onChange } = frame;
  const shown = useLatest(frame) ?? USUAL_TIME;
  return (
    <PickerFrame
      {...frame}
      title="اختيار الوقت"
      icon={Clock}
      onDone={() => value ?? onChange(shown)}
      text={value ? clockFormatter.format(clockMoment(value.hour, value.minute)) : ''}
      chosen={<ChosenMoment time={value} />}
      parse={parseTime}
    >
      {(close) => <TimePanel value={shown} onChange={onChange} onComplete={close} />}
    </PickerFrame>
  );
}

const timeOf = (chosen: PlainDateTime | null) => chosen?.toPlainTime() ?? USUAL_TIME;

const FURTHEST_DAYS = 366;

/** The first day from `day` on that can be chosen. */
const firstAvailable = (day: PlainDate, isUnavailable: DateProps['isDateUnavailable']) => {
  for (let ahead = 0; isUnavailable && ahead < FURTHEST_DAYS; ahead++) {
    const candidate = day.add({ days: ahead });
    if (!isUnavailable(candidate)) return candidate;
  }
  return day;
};

/** A date that is typed alone keeps the time that was chosen before, and a time the date: "9", "10:30 ص". */
const parseTypedDateTime = (
  typed: string,
  former: PlainDateTime | null,
  parseTime: ReturnType<typeof useParseTime>,
  tense: Tense | undefined,
): PlainDateTime | null => {
  if (former && !/[-/.\\]/.test(typed)) {
    const time = parseTime(typed, former);
    if (time) return former.toPlainDate().toPlainDateTime(time);
  }
  const [first = '', ...rest] = typed.trim().split(/[\s،,]+/);
  const date = parseTypedDate(first, { tense, former: former?.toPlainDate() });
  const time = rest.length > 0 ? parseTime(rest.join(' '), former) : timeOf(former);
  return date && time && date.toPlainDateTime(time);
};

/** A date and a time of day. */
export function PlainDateTimePicker({
  isDateUnavailable,
  weekStartsOn,
  initialViewValue,
  quickPills,
  commitPillOnSelect: _,
  tense,
  ...frame
}: Common<PlainDateTime> & DateProps) {
  const { mediumDateTimeFormatter } = useLocale();
  const parseTime = useParseTime();
  const { value, onChange } = frame;
  const shown =
    useLatest(frame) ??
    firstAvailable(initialViewValue ?? Temporal.Now.plainDateISO(), isDateUnavailable).toPlainDateTime(USUAL_TIME);
  const setDate = (chosen: PlainDate) => onChange(chosen.toPlainDateTime(shown));
  return (
    <PickerFrame
      {...frame}
      title="اختيار التاريخ والوقت"
      text={value ? mediumDateTimeFormatter.format(momentOf(value)) : ''}
      chosen={<ChosenMoment date={value?.toPlainDate()} time={value?.toPlainTime()} isNarrow={frame.isNarrow} />}
      onDone={() => value ?? onChange(shown)}
      parse={(typed, former) => parseTypedDateTime(typed, former, parseTime, tense)}
    >
      {() => (
        <>
          <QuickPills
            quickPills={quickPills}
            isDateUnavailable={isDateUnavailable}
            value={value && shown.toPlainDate()}
            onChange={setDate}
          />
          <CalendarPanel
            value={shown.toPlainDate()}
            isDateUnavailable={isDateUnavailable}
            weekStartsOn={weekStartsOn}
            onChange={setDate}
          />
          <TimePanel value={shown.toPlainTime()} onChange={(time) => onChange(shown.withPlainTime(time))} />
        </>
      )}
    </PickerFrame>
  );
}
