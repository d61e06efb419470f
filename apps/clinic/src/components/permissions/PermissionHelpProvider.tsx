/*
 * Keeps one help layer for the whole subtree and hands out a controller through context to open
 * and close it. Opening stores the request, from which each render derives the texts; the injected
 * Body then shows the details inside a boundary for loading and errors. Closing only flips the
 * flag and leaves the request in place.
 */
import { type ComponentType, type ReactNode, useMemo, useState } from 'react';
import { View } from 'react-native';
import { ThemedSuspenseAndErrorBoundary } from '../boundaries/ThemedSuspenseAndErrorBoundary';
import { ResponsiveLayer } from '../layers/ResponsiveLayer';
import { Spinner } from '../Spinner';
import {
  type PermissionHelpController,
  PermissionHelpControllerContext,
  type PermissionHelpRequest,
} from './permissionHelpController';
import { useProtectedUiCopy } from './protectedUiCopy';
import type { PermissionHelpBodyProps } from './ResponsiblePartiesBody';

type Props = { Body: ComponentType<PermissionHelpBodyProps>; children: ReactNode };

/** Holds the layer that explains refusals, for all screens beneath it. */
export function PermissionHelpProvider({ Body, children }: Props) {
  const [isOpen, setIsOpen] = useState(false);
  // Kept after closing, since the layer is still visible during its animation.
  const [request, setRequest] = useState<PermissionHelpRequest>();
  // State setters never change, so the empty dependency list is enough. The controller keeps its
  // identity, and opening the layer doesn't re-render the context's consumers.
  const controller = useMemo<PermissionHelpController>(
    () => ({
      open: (wanted) => {
        setRequest(wanted);
        setIsOpen(true);
      },
      close: () => setIsOpen(false),
    }),
    [],
  );
  const copy = useProtectedUiCopy();
  // Undefined until the first request, which is why the title falls back to an empty string and
  // the body is left out.
  const payload = request && copy.permissionHelp(request.reasons, request.trigger);

  return (
    <PermissionHelpControllerContext.Provider value={controller}>
      {children}
      <ResponsiveLayer
        isOpen={isOpen}
        onClose={controller.close}
        title={payload?.title ?? ''}
        isBottomAnchorAllowed={false}
      >
        {request && payload && (
          <ThemedSuspenseAndErrorBoundary
            variant="compact"
            fallbackLoading={
              <View className="w-full items-center py-8">
                <Spinner size="large" />
              </View>
            }
          >
            <Body reasons={request.reasons} payload={payload} />
          </ThemedSuspenseAndErrorBoundary>
        )}
      </ResponsiveLayer>
    </PermissionHelpControllerContext.Provider>
  );
}
