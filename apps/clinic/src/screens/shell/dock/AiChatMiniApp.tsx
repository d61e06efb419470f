import MessageCircle from 'lucide-react-native/icons/message-circle';
import { View } from 'react-native';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';

export const AiChatMiniApp = () => (
  <View className="flex-1 items-center justify-center px-4">
    <NonIdealState
      variant="compact"
      testID="ai-chat-mini-app"
      icon={stateIcon(MessageCircle)}
      title="قيد التطوير"
      subtitle="ستتمكّن من طلب المساعدة في الصفحة التي تعمل عليها."
    />
  </View>
);
