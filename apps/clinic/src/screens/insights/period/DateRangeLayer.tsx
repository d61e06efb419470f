import Check from 'lucide-react-native/icons/check';
import { View } from 'react-native';
import { aimProps } from '#/components/aimProps';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { ResponsiveLayer, type ResponsiveLayerProps } from '#/components/layers/ResponsiveLayer';
import { type LimitsByType, PERIOD_OPTIONS, periodButtonState } from './periodChoices';
import { createRangeForPeriod, type PeriodRange } from './periodRanges';

type Props = Pick<
  ResponsiveLayerProps,
  'isOpen' | 'onOpen' | 'onClose' | 'initialFocusRef' | 'finalFocusRef' | 'trigger'
> & {
  value: PeriodRange;
  onChange: (range: PeriodRange) => void;
  /** A press on a period has begun. */
  onAim?: (range: PeriodRange) => void;
  limits: LimitsByType;
};

/** Chooses the period up to today: a day, two weeks, a year. */
export function DateRangeLayer({ value, onChange, onAim, limits, onClose, ...layer }: Props) {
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
      <View className="-m-1.5 flex-row flex-wrap">
        {PERIOD_OPTIONS.map(({ type, count, label }) => {
          const periodLimits = type === 'all' ? undefined : limits[type];
          const range = () => createRangeForPeriod(type, count, periodLimits?.maxEnd, periodLimits);
          const isChosen = type === value.type && count === value.count;
          return (
            <View key={label} className="w-1/3 p-1.5">
              <Button
                variant="outline"
                action="secondary"
                size="lg"
                className={`min-h-[50px] px-2 ${isChosen ? 'border-primary-300 bg-primary-100' : ''}`}
                aria-pressed={isChosen}
                isDisabled={periodButtonState({ type, count, periodLimits }).kind === 'data_disabled'}
                {...aimProps(() => onAim?.(range()))}
                onPress={() => {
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
