import ListTodo from 'lucide-react-native/icons/list-todo';
import { View } from 'react-native';
import { NonIdealState, stateIcon } from '../../../components/NonIdealState';

/** Stands in the place of the clinic's tasks. */
export const TasksMiniApp = () => (
  <View className="flex-1 items-center justify-center px-4">
    <NonIdealState
      variant="compact"
      icon={stateIcon(ListTodo)}
      title="هذا القسم قيد الإعداد"
      subtitle="لا يمكن استخدامه بعد. بيانات عيادتك المتعلقة به محفوظة."
    />
  </View>
);
