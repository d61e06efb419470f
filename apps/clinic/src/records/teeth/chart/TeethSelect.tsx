/*
 * Keeps a draft of the chosen teeth from the opening of a layer until it closes. Opening fills the
 * draft from `value`; presses on the chart and the clear and reset buttons replace it; saving
 * passes it to `onChange` and then drops it. The single state `open` tells both whether the layer
 * is open and what is selected in it, so the two can't disagree.
 */
import Eraser from 'lucide-react-native/icons/eraser';
import RotateCcw from 'lucide-react-native/icons/rotate-ccw';
import { type ReactNode, useState } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { ResponsiveLayer, ResponsiveLayerScrollView, type TriggerProps } from '#/components/layers/ResponsiveLayer';
import { useIsMobile } from '#/components/viewport';
import { mergeClasses } from '#/utils/mergeClasses';
import { TeethIcon } from '../TeethIcon';
import type { ToothId } from '../toothIds';
import { TeethSelectContent, type TeethSelectContentProps } from './TeethSelectContent';
import { areSameTeeth, type TeethValue, teethOf } from './teethSelection';

const TITLE = 'اختيار الأسنان';

/**
 * What a custom trigger can show. `teeth` is the draft while the layer is open and the given value
 * otherwise.
 */
export type TeethTriggerState = { isOpen: boolean; teeth: readonly ToothId[]; label: string; isInvalid: boolean };

/**
 * The chart's other props pass through to it by way of `content`. `value` and `onChange` are
 * defined anew, because here the value may have more forms than a list and changes are held back
 * until saving.
 */
export type TeethSelectProps = Omit<TeethSelectContentProps, 'value' | 'onChange'> & {
  value: TeethValue;
  /** Needed unless `readOnly`. */
  onChange?: (teeth: ToothId[]) => void;
  /** The label of the trigger. */
  label?: string;
  isInvalid?: boolean;
  /**
   * Replaces the default icon button, in which case `className` has no effect.
   */
  renderTrigger?: (props: TriggerProps, state: TeethTriggerState) => ReactNode;
  /** The classes of the default trigger. */
  className?: string;
  /** The classes of the frame around the chart. */
  viewClassName?: string;
  viewStyle?: StyleProp<ViewStyle>;
};

/** Opens the chart in a layer. `onChange` is called only when the selection is saved. */
export function TeethSelect({
  value,
  onChange,
  readOnly = false,
  label = TITLE,
  isInvalid = false,
  renderTrigger,
  className,
  viewClassName,
  viewStyle,
  ...content
}: TeethSelectProps) {
  // Brings the forms that a value may have to a list: a single `'Tooth11'` shows as `['Tooth11']`.
  const given = teethOf(value);
  // The open layer has a copy of the value, so that changes by colleagues don't disturb the selection.
  const [open, setOpen] = useState<{ initial: ToothId[]; teeth: ToothId[] }>();
  // While closed, both are the current value, so the trigger follows changes from outside. While
  // open, both come from the state and such changes wait until the next opening.
  const { initial, teeth } = open ?? { initial: given, teeth: given };
  // Carries `initial` along unchanged, since reset and the comparison below need it. Opened with
  // 36 and 37, clearing gives an empty `teeth` beside the same `initial`, and reset then copies 36
  // and 37 back.
  const choose = (chosen: ToothId[]) => setOpen({ initial, teeth: chosen });
  // Cancelling and the layer's own ways of closing both end here, so a draft that wasn't saved is
  // lost.
  const close = () => setOpen(undefined);
  const isMobile = useIsMobile();
  // The order doesn't count: taking 36 out of 36, 37 and choosing it again gives 37, 36, which
  // still leaves save and reset disabled.
  const isSame = areSameTeeth(initial, teeth);
  return (
    <ResponsiveLayer
      title={TITLE}
      testID="teeth-select"
      isOpen={open !== undefined}
      onOpen={() => setOpen({ initial: given, teeth: given })}
      onClose={close}
      useScrollView={false}
      trigger={(trigger, { isOpen }) =>
        renderTrigger ? (
          renderTrigger(trigger, { isOpen, teeth, label, isInvalid })
        ) : (
          <Button
            variant="outline"
            action="secondary"
            aria-label={TITLE}
            className={mergeClasses(teeth.length > 0 && 'bg-primary-100', className)}
            {...trigger}
          >
            <ButtonIcon as={TeethIcon} />
          </Button>
        )
      }
      footer={
        readOnly ? undefined : (
          <>
            <Button
              variant="outline"
              action="negative"
              aria-label="مسح الكل"
              testID="teeth-clear"
              className="w-11 px-0"
              isDisabled={teeth.length === 0}
              onPress={() => choose([])}
            >
              <ButtonIcon as={Eraser} />
            </Button>
            <Button
              variant="outline"
              aria-label="إعادة تعيين"
              testID="teeth-reset"
              className={isMobile ? 'w-11 px-0' : undefined}
              isDisabled={isSame}
              onPress={() => choose(initial)}
            >
              <ButtonIcon as={RotateCcw} />
              {!isMobile && <ButtonText>إعادة تعيين</ButtonText>}
            </Button>
            <View className="flex-1" />
            <Button variant="link" action="secondary" testID="teeth-cancel" onPress={close}>
              <ButtonText>إلغاء الأمر</ButtonText>
            </Button>
            <Button
              className="min-w-28"
              testID="teeth-save"
              isDisabled={isSame}
              onPress={() => {
                // Passes the teeth in the order of their selection. After clearing everything this
                // is `[]`, not null or undefined, so callers must accept an empty list.
                onChange?.(teeth);
                close();
              }}
            >
              <ButtonText>حفظ</ButtonText>
            </Button>
          </>
        )
      }
    >
      {/* On low screens the chart shrinks, but scrolls before its teeth get too small to hit. */}
      <ResponsiveLayerScrollView contentContainerClassName="items-center px-4 pt-3 pb-6 web:min-h-[400px] web:shrink">
        <View className={mergeClasses('w-full max-w-[605px] shrink', viewClassName)} style={viewStyle}>
          <TeethSelectContent {...content} value={teeth} onChange={choose} readOnly={readOnly} />
        </View>
      </ResponsiveLayerScrollView>
    </ResponsiveLayer>
  );
}
