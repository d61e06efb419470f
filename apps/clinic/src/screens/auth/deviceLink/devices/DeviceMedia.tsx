/*
 * Shows a device's kind as an icon on a small tile.
 */
import Monitor from 'lucide-react-native/icons/monitor';
import Smartphone from 'lucide-react-native/icons/smartphone';
import Tablet from 'lucide-react-native/icons/tablet';
import Tv from 'lucide-react-native/icons/tv';
import { View } from 'react-native';
import { Icon, type IconComponent } from '#/components/Icon';
import type { SignedInSession } from './useSignedInSessions';

/**
 * Kinds missing here, such as a desktop, get the monitor through the `??` below. The string index
 * type doesn't warn of a missing key, so that fallback must stay.
 */
const KINDS: Readonly<Record<string, IconComponent>> = {
  phone: Smartphone,
  tablet: Tablet,
  tv: Tv,
};

/** An icon for the kind of device. */
export const DeviceMedia = ({ session }: { session: Pick<SignedInSession, 'device'> }) => (
  <View className="size-10 items-center justify-center rounded-md bg-background-100">
    <Icon as={KINDS[session.device.kind] ?? Monitor} className="size-5 text-typography-700" />
  </View>
);
