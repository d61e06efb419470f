import ChevronDown from 'lucide-react-native/icons/chevron-down';
import ChevronLeft from 'lucide-react-native/icons/chevron-left';
import ChevronRight from 'lucide-react-native/icons/chevron-right';
import ChevronUp from 'lucide-react-native/icons/chevron-up';
import { useState } from 'react';
import { View } from 'react-native';
import { aimProps } from '#/components/aimProps';
import { Button, ButtonIcon, type ButtonProps, ButtonText } from '#/components/Button';
import type { IconComponent } from '#/components/Icon';
import { useIsMobile } from '#/components/viewport';
import { formatRangeSafe } from '#/library/locale/formatRangeSafe';
import { useLocale } from '#/library/locale/LocaleProvider';
import { noonOf } from '#/utils/plainDates';
import { DateRangeLayer } from './DateRangeLayer';
import type { LimitsByType } from './periodChoices';
import { getNextPeriod, getPreviousPeriod, type PeriodRange } from './periodRanges';

/** A period as people call it: "كانون الأول ٢٠٢٦". */
const usePeriodLabel = ({ type, start, end }: PeriodRange): string => {
  const { yearFormatter, monthYearFormatter, regularFormatter } = useLocale();
  if (type === 'all' || !start || !end) return 'كل الوقت';
  const formatter = type === 'year' ? yearFormatter : type === 'month' ? monthYearFormatter : regularFormatter;
  return formatRangeSafe(formatter, noonOf(start), noonOf(end));
};

type Props = {
  value: PeriodRange;
  onChange: (range: PeriodRange) => void;
  /** Called as soon as a press on a period begins, so that its figures can be prefetched. */
  onAim?: (range: PeriodRange) => void;
  limits: LimitsByType;
};

/**
 * The chosen period, which opens the list of others, between a step back and one forward. As everywhere, time runs to
 * the left.
 */
export function RangeSelector({ value, onChange, onAim, limits }: Props) {
  const size = useIsMobile() ? 'md' : 'sm';
  const [isOpen, setIsOpen] = useState(false);
  const label = usePeriodLabel(value);
  const ofType = value.type === 'all' ? undefined : limits[value.type];
  const step = (to: PeriodRange | null): ButtonProps => ({
    size,
    // "All time" has no neighbours: its step leads to itself.
    isDisabled: to === null || to === value,
    ...aimProps(() => to && onAim?.(to)),
    onPress: () => to && onChange(to),
  });
  return (
    <View className="flex-row">
      <StepButton
        icon={ChevronRight}
        part="first"
        aria-label="الفترة السابقة"
        {...step(getPreviousPeriod(value, ofType))}
      />
      <DateRangeLayer
        isOpen={isOpen}
        onOpen={() => setIsOpen(true)}
        onClose={() => setIsOpen(false)}
        value={value}
        onChange={onChange}
        onAim={onAim}
        limits={limits}
        trigger={(trigger) => (
          <Button
            {...LOOK}
            size={size}
            part="middle"
            className="min-w-[180px] grow bg-background-0"
            testID="period"
            {...trigger}
          >
            <ButtonText className="font-semibold text-typography-900">{label}</ButtonText>
            <ButtonIcon as={isOpen ? ChevronUp : ChevronDown} className="size-4" />
          </Button>
        )}
      />
      <StepButton icon={ChevronLeft} part="last" aria-label="الفترة التالية" {...step(getNextPeriod(value, ofType))} />
    </View>
  );
}

const LOOK = { variant: 'outline', action: 'secondary' } as const;

const StepButton = ({ icon, ...props }: ButtonProps & { icon: IconComponent }) => (
  // A disabled step fades only its icon, since the three buttons share a frame.
  <Button {...LOOK} className="w-11 bg-background-0 px-0 opacity-100" {...props}>
    <ButtonIcon as={icon} className={props.isDisabled ? 'opacity-40' : undefined} />
  </Button>
);
