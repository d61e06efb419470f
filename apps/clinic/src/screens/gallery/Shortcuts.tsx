/*
 * Demonstrates a keyboard shortcut that counts its presses and can be changed by the user. The
 * provider registers the shortcut under one name, and Counter uses that name to listen, to show
 * the hint, to store a recorded combination and to restore the original one.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { Text } from '#/components/Text';
import type { AppHotkeys } from '#/library/hotkeys/appHotkeys';
import { HotkeysProvider } from '#/library/hotkeys/HotkeysProvider';
import { useAppHotkeyList, useCustomHotkeys } from '#/library/hotkeys/useAppHotkeys';
import { useFormatForDisplay } from '#/library/hotkeys/useFormatForDisplay';
import { useHotkeyRecorder } from '#/library/hotkeys/useHotkeyRecorder';
import { useHeldKeys, useHotkeyHint } from '#/library/hotkeys/useHotkeyState';
import { useHotkey } from '#/library/hotkeys/useHotkeys';
import { Sample } from './Sample';

/**
 * Every hook below refers to the shortcut by this name and not by its keys, so recording new keys
 * does not disconnect the handler.
 */
const COUNT = 'app:gallery.count';
/**
 * `Mod` stands for Command on Apple systems and Control elsewhere.
 */
const HOTKEYS: AppHotkeys = { [COUNT]: { label: 'العدّ', hotkey: 'Mod+K' } };

/**
 * Counter is a separate component because its hooks need the provider above them.
 */
export const Shortcuts = () => (
  <HotkeysProvider appHotkeys={HOTKEYS}>
    <Counter />
  </HotkeysProvider>
);

function Counter() {
  const [count, setCount] = useState(0);
  const format = useFormatForDisplay();
  const held = useHeldKeys();
  const isHinted = useHotkeyHint(COUNT);
  const { setCustomHotkey, resetCustomHotkey } = useCustomHotkeys();
  // The recorded combination is stored as the custom one for this name, in addition to the
  // registered default.
  const { isRecording, startRecording } = useHotkeyRecorder({ onRecord: (keys) => setCustomHotkey(COUNT, keys) });
  useHotkey(COUNT, (press) => {
    // Keeps the browser from also acting on the combination, since Mod+K has a meaning of its own
    // in some browsers.
    press.preventDefault();
    // Counts from the latest state, so quick presses are not lost even if the handler comes from
    // an earlier render.
    setCount((before) => before + 1);
  });
  return (
    <Sample title="اختصارات لوحة المفاتيح">
      {useAppHotkeyList().map(({ name, label, hotkey }) => (
        <Text key={name} className={isHinted ? 'font-semibold text-primary-700 text-sm' : 'text-sm'}>
          {`${label} (${hotkey && format(hotkey)}): ${count}`}
        </Text>
      ))}
      <Text className="text-sm text-typography-500">{held.join(' ') || 'لا مفاتيح مضغوطة'}</Text>
      <View className="flex-row gap-2">
        <Button size="sm" variant="outline" onPress={startRecording}>
          <ButtonText>{isRecording ? 'اضغط الاختصار' : 'تغيير الاختصار'}</ButtonText>
        </Button>
        <Button size="sm" variant="outline" onPress={() => resetCustomHotkey(COUNT)}>
          <ButtonText>الاختصار الأصلي</ButtonText>
        </Button>
      </View>
    </Sample>
  );
}
