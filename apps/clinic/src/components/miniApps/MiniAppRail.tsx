/*
 * Draws a button for each tool and marks the one whose panel is open. It keeps no state of its
 * own: useValue reads the stored layout, and a press calls toggleMiniAppSidebar, which writes to
 * that same store and so renders the rail again. The rail takes no space when the window is too
 * narrow for a panel or when there are no tools.
 */
import { useValue } from '@legendapp/state/react';
import { Pressable, View } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { Icon } from '../Icon';
import { HoverOnlyTooltip } from '../layers/Tooltip';
import { Text } from '../Text';
import { useCanHostMiniAppSidebar } from './miniAppHeader';
import {
  MINI_APP_RAIL_WIDTH,
  type MiniAppDescriptor,
  miniAppSidebarLayout$,
  toggleMiniAppSidebar,
} from './miniAppSidebar';

/** The column of buttons that open and close the small tools. */
export function MiniAppRail({ apps, className }: { apps: readonly MiniAppDescriptor[]; className?: string }) {
  const { open, activeKey } = useValue(miniAppSidebarLayout$);
  // Both hooks run before the early return below, because React needs the same hooks in the same
  // order on every render.
  const hasRoom = useCanHostMiniAppSidebar();
  if (!hasRoom || apps.length === 0) return null;
  return (
    <View
      testID="mini-app-rail"
      className={mergeClasses('h-full shrink-0 grow-0 items-center gap-2 border-outline-200 border-s py-3', className)}
      style={{ width: MINI_APP_RAIL_WIDTH }}
    >
      {apps.map(({ key, title, icon }) => {
        // Closing leaves activeKey as it was, so the key alone doesn't tell whether a tool is
        // showing. With open false and activeKey 'tasks', no button is marked.
        const isSelected = open && activeKey === key;
        const ink = isSelected ? 'text-primary-800' : 'text-typography-600';
        return (
          <HoverOnlyTooltip key={key} label={title} placement="right">
            {(tooltip) => (
              <Pressable
                role="button"
                aria-label={title}
                accessibilityState={{ selected: isSelected }}
                aria-pressed={isSelected}
                testID={`mini-app-rail-${key}`}
                onPress={() => toggleMiniAppSidebar(key)}
                className={mergeClasses(
                  'size-[44px] items-center justify-center rounded-md',
                  isSelected ? 'bg-primary-100' : 'web:hover:bg-background-100',
                )}
                {...tooltip}
              >
                {icon ? (
                  <Icon as={icon} className={mergeClasses('size-5', ink)} />
                ) : (
                  <Text className={mergeClasses('text-sm', ink, isSelected && 'font-semibold')}>{title.charAt(0)}</Text>
                )}
              </Pressable>
            )}
          </HoverOnlyTooltip>
        );
      })}
    </View>
  );
}
