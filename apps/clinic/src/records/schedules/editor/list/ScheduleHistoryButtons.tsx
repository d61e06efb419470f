import Redo from 'lucide-react-native/icons/redo-2';
import Undo from 'lucide-react-native/icons/undo-2';
import { View } from 'react-native';
import { Button, ButtonIcon } from '../../../../components/Button';

type Props = {
  history: { canUndo: boolean; canRedo: boolean; undo: () => void; redo: () => void };
  isDisabled?: boolean;
};

const look = { variant: 'outline', action: 'secondary' } as const;

/** Take back what was changed in the shown week, or change it again. */
export const ScheduleHistoryButtons = ({ history, isDisabled = false }: Props) => (
  <View className="flex-row">
    <Button
      {...look}
      part="first"
      aria-label="تراجع"
      isDisabled={isDisabled || !history.canUndo}
      onPress={history.undo}
      testID="org-schedule-undo"
      className="w-11 px-0"
    >
      <View className="rtl:-scale-x-100">
        <ButtonIcon as={Undo} />
      </View>
    </Button>
    <Button
      {...look}
      part="last"
      aria-label="إعادة"
      isDisabled={isDisabled || !history.canRedo}
      onPress={history.redo}
      testID="org-schedule-redo"
      className="w-11 px-0"
    >
      <View className="rtl:-scale-x-100">
        <ButtonIcon as={Redo} />
      </View>
    </Button>
  </View>
);
