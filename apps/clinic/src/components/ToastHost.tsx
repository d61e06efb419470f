import { useValue } from '@legendapp/state/react';
import CircleAlert from 'lucide-react-native/icons/circle-alert';
import CircleCheck from 'lucide-react-native/icons/circle-check';
import { useEffect } from 'react';
import { Pressable, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Icon } from './Icon';
import { Text } from './Text';
import { hideToast, type Toast, toasts$ } from './toast';

/** Above the tab bar of a phone. */
const BOTTOM = 72;

/** Draws the toasts over every screen. Stands once, at the root. */
export function ToastHost() {
  const toasts = useValue(toasts$);
  const { bottom } = useSafeAreaInsets();
  return (
    <View
      pointerEvents="box-none"
      className="absolute inset-x-0 z-50 items-center gap-2 px-4"
      style={{ bottom: bottom + BOTTOM }}
    >
      {toasts.map((toast) => (
        <ToastCard key={toast.id} {...toast} />
      ))}
    </View>
  );
}

function ToastCard({ id, text, tone = 'success', action, durationMs, testID }: Toast) {
  useEffect(() => {
    const timer = setTimeout(() => hideToast(id), durationMs);
    return () => clearTimeout(timer);
  }, [id, durationMs]);
  const isSuccess = tone === 'success';
  return (
    <View
      role={isSuccess ? 'status' : 'alert'}
      testID={testID}
      className="min-h-12 w-full max-w-[480px] flex-row items-center gap-2 rounded-md bg-background-900 px-4 py-2 shadow-lg"
    >
      <Icon
        as={isSuccess ? CircleCheck : CircleAlert}
        className={`size-5 ${isSuccess ? 'text-success-300' : 'text-warning-300'}`}
      />
      <Text className="flex-1 text-background-0 text-sm">{text}</Text>
      {action && (
        <Pressable
          role="button"
          hitSlop={12}
          onPress={() => {
            hideToast(id);
            action.onPress();
          }}
        >
          <Text className="font-semibold text-background-0 text-sm">{action.label}</Text>
        </Pressable>
      )}
    </View>
  );
}
