/*
 * Holds the panel's layout in one persisted store and the rules that turn it into a tool and a
 * width. Opening, closing and toggling write to the store, and the components that read it follow.
 * The resolve functions are pure and take the stored values as arguments.
 */
import type { Observable } from '@legendapp/state';
import type { ReactNode } from 'react';
import { openOwnStore, persistedDevice$ } from '#/library/storage/persisted';
import type { IconComponent } from '../Icon';

/** A small tool that stands beside the main screen on wide windows. */
export type MiniAppDescriptor = {
  key: string;
  title: string;
  icon?: IconComponent;
  defaultHeader?: ReactNode;
  render: () => ReactNode;
  defaultWidth?: number;
  minWidth?: number;
  maxWidth?: number;
};

export const DEFAULT_MINI_APP_MIN_WIDTH = 320;
export const DEFAULT_MINI_APP_MAX_WIDTH = 560;
export const DEFAULT_MINI_APP_WIDTH = 380;
export const MINI_APP_RAIL_WIDTH = 56;

type Layout = {
  width: number;
  /** The width to which each tool was last dragged. */
  widths: Record<string, number>;
  open: boolean;
  activeKey: string | null;
};

export const miniAppSidebarLayout$: Observable<Layout> = persistedDevice$<Layout>(
  'miniAppSidebarLayout',
  { width: DEFAULT_MINI_APP_WIDTH, widths: {}, open: false, activeKey: null },
  openOwnStore,
);
export const miniAppSidebarOpen$ = miniAppSidebarLayout$.open;
export const miniAppSidebarActiveKey$ = miniAppSidebarLayout$.activeKey;

/**
 * The key is set first, so nothing that watches the store sees the panel open with the previous
 * tool.
 */
export const openMiniAppSidebar = (key: string) => {
  miniAppSidebarActiveKey$.set(key);
  miniAppSidebarOpen$.set(true);
};
export const closeMiniAppSidebar = () => miniAppSidebarOpen$.set(false);
export const toggleMiniAppSidebar = (key: string) => {
  if (miniAppSidebarOpen$.peek() && miniAppSidebarActiveKey$.peek() === key) closeMiniAppSidebar();
  else openMiniAppSidebar(key);
};

type Bounds = Pick<MiniAppDescriptor, 'minWidth' | 'maxWidth'>;
/**
 * The maximum is applied last and wins over a larger minimum: with bounds 700 and 600, each width
 * becomes 600.
 */
export const clampMiniAppWidth = (
  { minWidth = DEFAULT_MINI_APP_MIN_WIDTH, maxWidth = DEFAULT_MINI_APP_MAX_WIDTH }: Bounds,
  width: number,
) => Math.min(maxWidth, Math.max(minWidth, width));

/**
 * The tool's own dragged width comes first, then its default, then the layout's. Stored widths are
 * clamped as well, so 900 is drawn as 560 under the default bounds.
 */
export const resolveMiniAppWidth = (
  app: Bounds & Pick<MiniAppDescriptor, 'defaultWidth'>,
  draggedWidth?: number,
  layoutWidth?: number,
) => clampMiniAppWidth(app, draggedWidth ?? app.defaultWidth ?? layoutWidth ?? DEFAULT_MINI_APP_WIDTH);

/**
 * Without a key the first tool is taken. An unknown key gives undefined instead of falling back to
 * the first.
 */
export const resolveActiveMiniApp = <App extends { key: string }>(apps: readonly App[], key?: string | null) =>
  key ? apps.find((app) => app.key === key) : apps[0];
