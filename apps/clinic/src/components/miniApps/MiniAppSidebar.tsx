/*
 * Shows the active tool in a resizable panel, driven by the stored layout that the rail's buttons
 * write to. Dragging the handle stores a width under the tool's key, which renders the panel again
 * at that width. The body sits inside MiniAppHeaderProvider, so a header published by the tool's
 * screen travels up to the panel's top row, while the screen itself is drawn in MiniAppHost.
 */
import { useValue } from '@legendapp/state/react';
import X from 'lucide-react-native/icons/x';
import { useMemo, useRef } from 'react';
import { PanResponder, View } from 'react-native';
import { useLocale } from '#/library/locale/LocaleProvider';
import { Icon } from '../Icon';
import { IconButton } from '../IconButton';
import { Text } from '../Text';
import { MiniAppHost } from './MiniAppHost';
import { MiniAppHeaderProvider, useCanHostMiniAppSidebar, useMiniAppHeaderSlot } from './miniAppHeader';
import {
  clampMiniAppWidth,
  closeMiniAppSidebar,
  type MiniAppDescriptor,
  miniAppSidebarLayout$,
  resolveActiveMiniApp,
  resolveMiniAppWidth,
} from './miniAppSidebar';

/** The chosen tool in a panel beside the main screen, as wide as it was last dragged. */
export function MiniAppSidebar({ apps }: { apps: readonly MiniAppDescriptor[] }) {
  const { open, activeKey, widths, width } = useValue(miniAppSidebarLayout$);
  const app = resolveActiveMiniApp(apps, activeKey);
  const hasRoom = useCanHostMiniAppSidebar();
  // A stored key that isn't in the list gives no app, so nothing is shown even though open stays
  // true.
  if (!hasRoom || !open || !app) return null;
  return (
    <View
      testID="mini-app-sidebar"
      className="narrow-edge h-full shrink-0 grow-0 flex-row border-outline-200 border-s bg-background-0"
      style={{ width: resolveMiniAppWidth(app, widths[app.key], width) }}
    >
      <ResizeHandle app={app} />
      <MiniAppHeaderProvider>
        <MiniAppPanelBody app={app} onClose={closeMiniAppSidebar} />
      </MiniAppHeaderProvider>
    </View>
  );
}

function ResizeHandle({ app }: { app: MiniAppDescriptor }) {
  const { direction } = useLocale();
  // The width at the start of the drag. It is a ref because changing it needs no render.
  const startWidth = useRef(0);
  const drag = useMemo(() => {
    // Dragged towards the main screen, the panel grows.
    const sign = direction === 'rtl' ? 1 : -1;
    return PanResponder.create({
      onStartShouldSetPanResponder: () => true,
      onPanResponderTerminationRequest: () => false,
      onPanResponderGrant: () => {
        // Peek reads the store without subscribing. The stored width goes through the same
        // resolution as the drawn one, so the drag starts from what is on screen.
        const { widths, width } = miniAppSidebarLayout$.peek();
        startWidth.current = resolveMiniAppWidth(app, widths[app.key], width);
      },
      // The distance dx counts from the start of the gesture, so it is added to the starting width
      // and not to the current one. Left to right, 380 with dx -50 gives 430, and dx -300 gives
      // 680, which is cut to 560 under the default bounds.
      onPanResponderMove: (_event, { dx }) =>
        miniAppSidebarLayout$.widths[app.key]?.set(clampMiniAppWidth(app, startWidth.current + sign * dx)),
    });
  }, [app, direction]);
  return (
    <View
      testID="mini-app-sidebar-resize-handle"
      className="h-full w-[8px] web:cursor-col-resize web:hover:bg-primary-200"
      {...drag.panHandlers}
    />
  );
}

function MiniAppPanelBody({ app, onClose }: { app: MiniAppDescriptor; onClose: () => void }) {
  const published = useMiniAppHeaderSlot();
  // Each step of a drag renders the panel again. Keeping the same element lets React skip the
  // tool's screen, as long as the caller passes the same descriptor object.
  const content = useMemo(() => app.render(), [app]);
  return (
    <View className="min-w-0 flex-1">
      <View className="flex-row items-center border-outline-200 border-b">
        <View className="min-w-0 flex-1">
          {published ?? app.defaultHeader ?? (
            <View className="h-14 flex-row items-center gap-2 px-edge">
              {app.icon && <Icon as={app.icon} className="size-5 text-typography-700" />}
              <Text role="heading" numberOfLines={1} className="shrink font-semibold text-lg">
                {app.title}
              </Text>
            </View>
          )}
        </View>
        <IconButton icon={X} label="إغلاق اللوحة الجانبية" testID="mini-app-sidebar-close" onPress={onClose} />
      </View>
      <MiniAppHost>{content}</MiniAppHost>
    </View>
  );
}
