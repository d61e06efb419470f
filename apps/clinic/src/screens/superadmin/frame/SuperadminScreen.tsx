/*
 * Puts a console page into a SettingsPage and chooses between its children, the request for a
 * second factor and the notice of missing access. The second factor is judged first, so an
 * operator who lacks both sees that request. Being offline does not replace the content, but it
 * blocks the header's controls, as the other two obstacles do.
 */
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
  /** The parent page. */
  back?: { href: Href; title: string };
  /** Whether the operator may see the page. */
  allowed: boolean;
  /** The permission that the page requires, for the explanation if the operator lacks it. */
  permission?: Permission;
  headerRight?: () => ReactNode;
  refresh?: Pick<ReturnType<typeof useManualRefresh>, 'headerButton'>;
  children: ReactNode;
};

/** The frame of every page of the console. Only operators with the right and a second factor see its content. */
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
  // Wider than the choice of content below, which leaves out `isOffline`: a page that is already
  // allowed stays readable without a connection.
  const isBlocked = !allowed || needsMfa || isOffline;
  // A blocked page drops the refresh button altogether, whereas the controls of `headerRight` stay
  // in place, dimmed and inert.
  const refreshButton = isBlocked ? undefined : refresh?.headerButton;
  // Falsy if there is neither a button nor `headerRight`; SettingsPage then gets undefined instead
  // of a function that draws an empty row.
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
