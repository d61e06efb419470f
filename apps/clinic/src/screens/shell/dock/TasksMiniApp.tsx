import ListTodo from 'lucide-react-native/icons/list-todo';
import { View } from 'react-native';
import { NonIdealState, stateIcon } from '../../../components/NonIdealState';
import { comingText } from '../comingText';

/** Stands in the place of the clinic's tasks. */
export const TasksMiniApp = () => (
  <View className="flex-1 items-center justify-center px-4">
    <NonIdealState variant="compact" icon={stateIcon(ListTodo)} {...comingText} />
  </View>
);
