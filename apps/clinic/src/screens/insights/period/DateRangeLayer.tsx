/*
 * Offers the fixed period choices as a grid of buttons in a layer and reports the chosen one as a
 * range of days. Each button builds its range from the limits of its type, is disabled where the
 * data cannot fill the period, and hands the range to `onAim` when a press begins and to
 * `onChange` when it completes.
 */
import Check from 'lucide-react-native/icons/check';
import { View } from 'react-native';
import { aimProps } from '#/components/aimProps';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { ResponsiveLayer, type ResponsiveLayerProps } from '#/components/layers/ResponsiveLayer';
import { radioKeys, radioTabIndex } from '#/components/radioKeys';
import { type LimitsByType, PERIOD_OPTIONS, periodButtonState } from './periodChoices';
import { createRangeForPeriod, type PeriodRange } from './periodRanges';

type Props = Pick<
  ResponsiveLayerProps,
  'isOpen' | 'onOpen' | 'onClose' | 'initialFocusRef' | 'finalFocusRef' | 'trigger'
> & {
  value: PeriodRange;
  onChange: (range: PeriodRange) => void;
  /** Called as soon as a press on a period begins, so that its figures can be prefetched. */
  onAim?: (range: PeriodRange) => void;
  limits: LimitsByType;
};

/** Chooses the period up to today: a day, two weeks, a year. */
export function DateRangeLayer({ value, onChange, onAim, limits, onClose, ...layer }: Props) {
  // Compared by type and count, not by days, so a period reached by stepping back keeps its mark.
  // A range of 3 days matches no option and leaves this undefined; the tab order is told so.
  const chosen = PERIOD_OPTIONS.find(({ type, count }) => type === value.type && count === value.count);
  return (
    <ResponsiveLayer
      title="اختر الفترة"
      isAnchored
      placement="bottom right"
      size="sm"
      testID="period-layer"
      onClose={onClose}
      {...layer}
    >
      <View className="-m-1.5 flex-row flex-wrap" {...radioKeys({ role: 'button', isChosenAtOnce: false })}>
        {PERIOD_OPTIONS.map((option, index) => {
          const { type, count, label } = option;
          const periodLimits = type === 'all' ? undefined : limits[type];
          // Anchored at the latest allowed end, so the period is counted backwards from it: 3
          // months with a `maxEnd` of 31 May give 1 March to 31 May. Built only on demand, not on
          // each render.
          const range = () => createRangeForPeriod(type, count, periodLimits?.maxEnd, periodLimits);
          const isChosen = option === chosen;
          return (
            <View key={label} className="w-1/3 p-1.5">
              <Button
                variant="outline"
                action="secondary"
                size="lg"
                className={`min-h-[50px] px-2 ${isChosen ? 'border-primary-300 bg-primary-100' : ''}`}
                tabIndex={radioTabIndex(isChosen, index === 0, chosen !== undefined)}
                aria-pressed={isChosen}
                isDisabled={periodButtonState({ type, count, periodLimits }).kind === 'data_disabled'}
                {...aimProps(() => onAim?.(range()))}
                onPress={() => {
                  // The choice is reported before the layer closes. `onClose` is taken out of the
                  // layer's props because it is needed here too.
                  onChange(range());
                  onClose?.();
                }}
              >
                {isChosen && <ButtonIcon as={Check} className="text-primary-800" />}
                <ButtonText className={isChosen ? 'text-primary-800' : undefined}>{label}</ButtonText>
              </Button>
            </View>
          );
        })}
      </View>
    </ResponsiveLayer>
  );
}
