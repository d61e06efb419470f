/*
 * Shows which device asks to be signed in, so that the user can recognise it before approving.
 * Missing details are tolerated throughout: the icon and the label each have a fallback. The
 * network warning appears when sameNetwork is exactly false, so an unknown value raises no alarm.
 */
import Monitor from 'lucide-react-native/icons/monitor';
import MonitorSmartphone from 'lucide-react-native/icons/monitor-smartphone';
import Smartphone from 'lucide-react-native/icons/smartphone';
import TriangleAlert from 'lucide-react-native/icons/triangle-alert';
import { View } from 'react-native';
import { Icon } from '../Icon';
import { Text } from '../Text';
import type { DeviceLinkSnapshot } from './useScannedRequestApproval';

/**
 * Taken from the snapshot type, so it follows changes there; the requester itself may be absent.
 */
type Requester = DeviceLinkSnapshot['requester'];

/**
 * A kind other than phone or computer, or none at all, gets the combined icon.
 */
const iconOf = (kind: string | undefined) =>
  kind === 'phone' ? Smartphone : kind === 'computer' ? Monitor : MonitorSmartphone;

/**
 * Drops parts that are empty or "Unknown" and joins the rest: model "Unknown", client "Browser"
 * and no system name give "Browser". If nothing is left, the join yields an empty string and the
 * fallback label is used.
 */
const requesterLabel = (requester: Requester): string =>
  [requester?.device.model, requester?.client.name, requester?.os.name]
    .filter((part) => part && part !== 'Unknown')
    .join(' · ') || 'جهاز غير معروف';

/** The device that asks to be signed in. */
export const RequestingDevice = ({ snapshot }: { snapshot: Pick<DeviceLinkSnapshot, 'requester' | 'sameNetwork'> }) => (
  <View className="gap-2">
    <View className="flex-row items-center gap-3">
      <View className="size-10 items-center justify-center rounded-lg bg-primary-100">
        <Icon as={iconOf(snapshot.requester?.device.kind)} className="size-5 text-primary-700" />
      </View>
      <Text testID="device-link-requester" className="flex-1 font-bold">
        {requesterLabel(snapshot.requester)}
      </Text>
    </View>
    {snapshot.sameNetwork === false && (
      <View testID="device-link-network-warning" className="flex-row items-start gap-2">
        <Icon as={TriangleAlert} className="mt-0.5 size-4 text-warning-700" />
        <Text className="flex-1 text-sm text-warning-900">
          هذا الجهاز متصل من شبكة مختلفة عن شبكتك. إن لم يكن أمامك الآن، فارفض.
        </Text>
      </View>
    )}
  </View>
);
