/*
 * Renders a choice between two devices that looks like tabs but is announced as a group of radio
 * buttons. The chosen value belongs to the caller: a press only reports the device, and the mark
 * moves when the new `value` comes back.
 */
import { Pressable, View } from 'react-native';
import { radioKeys, radioTabIndex } from '#/components/radioKeys';
import { Text } from '#/components/Text';
import { mergeClasses } from '#/utils/mergeClasses';
import type { HandoffDevice } from './resolveHandoffUrls';

/**
 * The order here is the order on the screen. `device` also serves as key and as part of the test
 * ID, so each may appear only once.
 */
const devices: readonly { device: HandoffDevice; label: string }[] = [
  { device: 'mobile', label: 'الهاتف أو اللوحي' },
  { device: 'computer', label: 'الكمبيوتر' },
];

type Props = { value: HandoffDevice; onChange: (device: HandoffDevice) => void; className?: string };

/** Chooses the device that the invited person will use. */
export const DeviceTabs = ({ value, onChange, className }: Props) => (
  <View
    role="radiogroup"
    aria-label="الجهاز الذي سيستخدمه العضو الجديد"
    className={mergeClasses('flex-row self-center rounded-lg bg-background-100 p-1 dark:bg-background-0', className)}
    {...radioKeys()}
  >
    {devices.map(({ device, label }) => {
      // One comparison drives the announced state, the tab index and the look, so these can't
      // disagree about which device is chosen.
      const isChosen = device === value;
      return (
        <Pressable
          key={device}
          role="radio"
          aria-checked={isChosen}
          tabIndex={radioTabIndex(isChosen, false, true)}
          testID={`handoff-device-${device}`}
          onPress={() => onChange(device)}
          className={mergeClasses(
            'min-h-11 items-center justify-center rounded-md px-4 md:min-h-9',
            isChosen && 'bg-background-0 shadow-sm dark:bg-background-200',
          )}
        >
          <Text className={mergeClasses('text-sm', isChosen ? 'font-bold' : 'text-typography-600')}>{label}</Text>
        </Pressable>
      );
    })}
  </View>
);
