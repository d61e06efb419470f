import { useValue } from '@legendapp/state/react';
import type { Permission } from '@quorvelane/domain/permissions';
import type { Href } from 'expo-router';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { SettingsPage } from '#/components/SettingsPage';
import type { useManualRefresh } from '#/components/useManualRefresh';
import { isWorkingOffline$ } from '#/library/session/offline';
import { mergeClasses } from '#/utils/mergeClasses';
import { PlatformMfaRequired } from './PlatformMfaRequired';
import { PlatformNoAccess } from './PlatformNoAccess';
import { superadminParents } from './superadminPaths';
import { usePlatformMfaGate } from './usePlatformMfaGate';

type Props = {
  title: string;
  /** The page that it belongs to. */
  back?: { href: Href; title: string };
  /** Whether the operator may see it. */
  allowed: boolean;
  /** What it takes, for whoever may not. */
  permission?: Permission;
  headerRight?: () => ReactNode;
  refresh?: Pick<ReturnType<typeof useManualRefresh>, 'headerButton'>;
  children: ReactNode;
};

/** Every page of the console: its content is there only for operators who may see it and have shown a second factor. */
export function SuperadminScreen({
  title,
  back = superadminParents.section,
  allowed,
  permission,
  headerRight,
  refresh,
  children,
}: Props) {
  const { needsMfa, isEnrolled } = usePlatformMfaGate();
  const isOffline = useValue(isWorkingOffline$);
  const isBlocked = !allowed || needsMfa || isOffline;
  const refreshButton = isBlocked ? undefined : refresh?.headerButton;
  const controls = (refreshButton || headerRight) && (
    <View className="flex-row items-center gap-2">
      {refreshButton}
      {headerRight && (
        <View
          {...(isBlocked && { inert: true, 'aria-disabled': true, pointerEvents: 'none' })}
          className={mergeClasses('flex-row items-center gap-2', isBlocked && 'opacity-40')}
        >
          {headerRight()}
        </View>
      )}
    </View>
  );
  return (
    <SettingsPage
      title={title}
      parentHref={back.href}
      useScrollView={false}
      headerRight={controls ? () => controls : undefined}
    >
      {needsMfa ? (
        <PlatformMfaRequired isEnrolled={isEnrolled} />
      ) : allowed ? (
        children
      ) : (
        <PlatformNoAccess permission={permission} />
      )}
    </SettingsPage>
  );
}
