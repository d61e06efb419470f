/*
 * Lets its children render only after two checks in turn: `Gate` looks for a camera, then
 * `PermissionGate` for the permission. The permission hooks thus run only where there is a camera.
 * The boundary around both covers loading, and its error fallback is the same state that a missing
 * camera shows.
 */
import CameraIcon from 'lucide-react-native/icons/camera';
import CameraOff from 'lucide-react-native/icons/camera-off';
import Settings from 'lucide-react-native/icons/settings';
import type { ReactNode } from 'react';
import { camera } from '#/device/camera';
import { ThemedSuspenseAndErrorBoundary } from '../boundaries/ThemedSuspenseAndErrorBoundary';
import type { IconComponent } from '../Icon';
import { NonIdealState, type NonIdealStateAction, stateIcon } from '../NonIdealState';
import { Text } from '../Text';
import { useCameraAvailability, useCameraPermission, useRequestCameraPermission } from './cameraQueries';

type Props = {
  icon?: IconComponent;
  /**
   * This title and the subtitle also appear after a denial, as long as the user can be asked
   * again.
   */
  undeterminedTitle?: string;
  undeterminedSubtitle?: string;
  noCameraAction?: NonIdealStateAction;
  /**
   * Offered beside the main action both before and after a refusal.
   */
  permissionFallbackAction?: NonIdealStateAction;
  children: ReactNode;
};

/** Renders its children once there is a camera that may be used; until then, what the user can do about it. */
export const RequiresCameraAccess = (props: Props) => (
  <ThemedSuspenseAndErrorBoundary variant="compact" fallbackError={<NoCameraState action={props.noCameraAction} />}>
    <Gate {...props} />
  </ThemedSuspenseAndErrorBoundary>
);

const NoCameraState = ({ action }: { action?: NonIdealStateAction }) => (
  <NonIdealState
    variant="compact"
    icon={stateIcon(CameraOff)}
    title="لا توجد كاميرا"
    subtitle="هذا الجهاز لا يحتوي على كاميرا متاحة."
    action={action}
  />
);

/**
 * `noCameraAction` is used up here; the other props go on to the next check.
 */
function Gate({ noCameraAction, children, ...props }: Props) {
  const { hasCamera } = useCameraAvailability();
  return hasCamera ? <PermissionGate {...props}>{children}</PermissionGate> : <NoCameraState action={noCameraAction} />;
}

function PermissionGate({
  icon = CameraIcon,
  undeterminedTitle = 'نحتاج إذن الكاميرا',
  undeterminedSubtitle = 'اضغط على الزر أدناه للسماح للتطبيق باستخدام الكاميرا.',
  permissionFallbackAction,
  children,
}: Omit<Props, 'noCameraAction'>) {
  // Both hooks must stay above the early return, so that their order is the same in each render.
  const { mutate, isPending, error } = useRequestCameraPermission();
  const { granted, status, canAskAgain } = useCameraPermission();
  if (granted) return children;
  // A denial alone isn't final: while `canAskAgain` holds, the button still asks.
  const isRefused = status === 'denied' && !canAskAgain;
  const { openSettings } = camera;
  const ask = { label: 'السماح للكاميرا', icon, isLoading: isPending, onPress: () => mutate() };
  // Where `openSettings` is undefined, so is this action: a refusal then has no main button, and
  // the subtitle points to the site's settings in the browser instead.
  const settings = openSettings && { label: 'افتح إعدادات التطبيق', icon: Settings, onPress: openSettings };
  return (
    <NonIdealState
      variant="compact"
      icon={stateIcon(icon)}
      title={isRefused ? 'تم رفض إذن الكاميرا' : undeterminedTitle}
      subtitle={
        isRefused
          ? `تم رفض الإذن مسبقًا. الرجاء تفعيله من إعدادات ${openSettings ? 'التطبيق' : 'الموقع في المتصفح'}.`
          : undeterminedSubtitle
      }
      action={isRefused ? settings : ask}
      secondaryAction={permissionFallbackAction}
      secondaryNote={
        error && <Text className="text-center text-error-700 text-xs">{error.message || 'تعذّر طلب الإذن'}</Text>
      }
    />
  );
}
