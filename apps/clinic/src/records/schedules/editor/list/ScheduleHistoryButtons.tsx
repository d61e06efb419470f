/*
 * Shows a pair of icon buttons that pass presses on to the given history. Each is disabled when
 * its direction has no step left, or both at once through `isDisabled`.
 */
import Redo from 'lucide-react-native/icons/redo-2';
import Undo from 'lucide-react-native/icons/undo-2';
import { View } from 'react-native';
import { Button, ButtonIcon, type ButtonProps } from '#/components/Button';
import type { IconComponent } from '#/components/Icon';

type Props = {
  history: { canUndo: boolean; canRedo: boolean; undo: () => void; redo: () => void };
  isDisabled?: boolean;
};

/** Undo and redo for the shown week. */
export const ScheduleHistoryButtons = ({ history, isDisabled = false }: Props) => (
  <View className="flex-row">
    <StepButton
      part="first"
      icon={Undo}
      aria-label="تراجع"
      isDisabled={isDisabled || !history.canUndo}
      onPress={history.undo}
      testID="org-schedule-undo"
    />
    <StepButton
      part="last"
      icon={Redo}
      aria-label="إعادة"
      isDisabled={isDisabled || !history.canRedo}
      onPress={history.redo}
      testID="org-schedule-redo"
    />
  </View>
);

/**
 * Mirrors the arrow from right to left, so that undo points back towards the start of a line. The
 * remaining props are spread last and thus win over the defaults here.
 */
const StepButton = ({ icon, ...props }: ButtonProps & { icon: IconComponent }) => (
  <Button variant="outline" action="secondary" className="w-11 px-0" {...props}>
    <View className="rtl:-scale-x-100">
      <ButtonIcon as={icon} />
    </View>
  </Button>
);
