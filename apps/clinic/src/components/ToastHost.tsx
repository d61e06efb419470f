import { useValue } from '@legendapp/state/react';
import CircleAlert from 'lucide-react-native/icons/circle-alert';
import CircleCheck from 'lucide-react-native/icons/circle-check';
import { useEffect, useState } from 'react';
import { ActivityIndicator, Pressable, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { screenReader } from '#/device/screenReader';
import { mergeClasses } from '../utils/mergeClasses';
import { fabHeight$ } from './floating/fabHeight';
import { Icon } from './Icon';
import { SensitiveText } from './sensitive/SensitiveText';
import { Text } from './Text';
import { ToastLayer } from './ToastLayer';
import { hideToast, TOAST_KEY, type Toast, toasts$ } from './toast';
import { useIsMobile, useIsTouch } from './viewport';

/** Above the tab bar of a phone. */
const BOTTOM = 72;
/** Between toasts and the floating buttons, which they would cover on a phone. */
const ABOVE_FABS = 8;
/** Toasts at the top cover only the screen's title. */
const TOP = 4;
/** How long a toast stays for users of a screen reader, who have to find it first. */
const SCREEN_READER_MS = 30_000;

const tones = {
  success: { icon: CircleCheck, color: 'text-success-300' },
  warning: { icon: CircleAlert, color: 'text-warning-300' },
  error: { icon: CircleAlert, color: 'text-error-300' },
};

/** Draws the toasts above all screens. It is mounted once at the root, and in each native window of a layer. */
export function ToastHost() {
  const toasts = useValue(toasts$);
  const { top, bottom } = useSafeAreaInsets();
  const fabHeight = useValue(fabHeight$);
  const isAboveFabs = useIsMobile() && fabHeight > 0;
  const draw = (leave: () => void, place: Toast['place'], style: { top: number } | { bottom: number }) => (
    <View pointerEvents="box-none" className="absolute inset-x-0 items-center gap-2 px-4" style={style}>
      {toasts
        .filter((toast) => (toast.place ?? 'bottom') === place)
        .map((toast) => (
          <ToastCard key={toast.id} {...toast} leave={leave} />
        ))}
    </View>
  );
  return (
    <ToastLayer>
      {(leave) => (
        <>
          {draw(leave, 'top', { top: top + TOP })}
          {draw(leave, 'bottom', { bottom: bottom + BOTTOM + (isAboveFabs ? fabHeight + ABOVE_FABS : 0) })}
        </>
      )}
    </ToastLayer>
  );
}

type CardProps = Toast & {
  /** Returns the focus to where it was. */
  leave: () => void;
};

function ToastCard({ id, text, tone = 'success', action, durationMs, testID, serial, leave }: CardProps) {
  const [isHovered, setIsHovered] = useState(false);
  const [hasFocus, setHasFocus] = useState(false);
  const isHeld = isHovered || hasFocus;
  const [hasScreenReader, setHasScreenReader] = useState(false);
  useEffect(() => screenReader.subscribe?.(setHasScreenReader), []);
  const isTouch = useIsTouch();
  const isImportant = action !== undefined || tone === 'error' || tone === 'warning';
  const shownMs = hasScreenReader && isImportant ? SCREEN_READER_MS : durationMs;
  // biome-ignore lint/correctness/useExhaustiveDependencies: a toast that takes another's place has all its time
  useEffect(() => {
    if (isHeld) return;
    const timer = setTimeout(() => hideToast(id), shownMs);
    return () => clearTimeout(timer);
  }, [id, shownMs, serial, isHeld]);
  return (
    <View
      role={tone === 'success' || tone === 'waiting' ? 'status' : 'alert'}
      testID={testID}
      tabIndex={isImportant && !action ? -1 : undefined}
      onPointerEnter={() => setIsHovered(true)}
      onPointerLeave={() => setIsHovered(false)}
      onFocus={() => setHasFocus(true)}
      onBlur={() => setHasFocus(false)}
      className="min-h-12 w-full max-w-[480px] flex-row items-center gap-2 rounded-md bg-background-900 px-4 py-2 shadow-lg web:animate-fade-in"
    >
      {tone === 'waiting' ? (
        <ActivityIndicator aria-hidden size="small" colorClassName="accent-background-0" />
      ) : (
        <Icon as={tones[tone].icon} className={mergeClasses('size-5', tones[tone].color)} />
      )}
      <SensitiveText className="flex-1 text-background-0 text-sm">{text}</SensitiveText>
      {isImportant && !isTouch && (
        // Shown only to those who use the keyboard.
        <Text className="hidden rounded-xs border border-outline-400 px-1 text-background-300 text-xs web:[:root:has(:focus-visible)_&]:flex">
          {TOAST_KEY}
        </Text>
      )}
      {action && (
        <Pressable
          role="button"
          hitSlop={12}
          onPress={() => {
            leave();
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
