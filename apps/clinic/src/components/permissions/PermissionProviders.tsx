/*
 * Nests the providers that permission checks and refusal texts rely on, and puts the help layer
 * innermost. The order matters: the help provider itself calls `useProtectedUiCopy`, and the body
 * it renders looks up responsible members, so both must stand beneath the other contexts.
 */
import type { ReactNode } from 'react';
import { AbilityCheckerProvider } from '#/library/permissions/abilityChecker';
import { ConnectivityProviderBridge } from '#/library/permissions/ConnectivityProviderBridge';
import { PermissionProviderBridge } from '#/library/permissions/PermissionProviderBridge';
import { PlatformPermissionProviderBridge } from '#/library/permissions/platformPermissionChecker';
import { ViewerMemberBridge } from '#/library/permissions/viewerMember';
import { lazyContent } from '../lazyPart';
import { PermissionHelpProvider } from './PermissionHelpProvider';
import { ProtectedUiCopyProvider } from './refusalTexts/ProtectedUiCopyProvider';

/**
 * Created once at module level, so the component keeps its identity between renders. The import
 * runs inside the callback, and the named export is handed over as `default`.
 */
const ResponsiblePartiesBody = lazyContent(async () => ({
  default: (await import('./ResponsiblePartiesBody')).ResponsiblePartiesBody,
}));

/** The contexts that protected controls need. It must be within the providers of user, clinic and language. */
export const PermissionProviders = ({ children }: { children: ReactNode }) => (
  <PermissionProviderBridge>
    <ViewerMemberBridge />
    <PlatformPermissionProviderBridge>
      <ConnectivityProviderBridge>
        <AbilityCheckerProvider>
          <ProtectedUiCopyProvider>
            <PermissionHelpProvider Body={ResponsiblePartiesBody}>{children}</PermissionHelpProvider>
          </ProtectedUiCopyProvider>
        </AbilityCheckerProvider>
      </ConnectivityProviderBridge>
    </PlatformPermissionProviderBridge>
  </PermissionProviderBridge>
);
