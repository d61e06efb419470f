import type { AbilityReason } from '@quorvelane/domain/permissions';
import { createContext, type ReactNode, useContext } from 'react';

export type RefusalSurface = 'button' | 'menu_item' | 'route' | 'non_ideal_state';
export type PermissionHelpTrigger = 'button' | 'non_ideal_state';

export type PermissionHelpPayload = {
  triggerLabel: string;
  title: string;
  description: string;
  peopleLabel: (tier: 'members' | 'owners' | 'generic') => string;
  emptyLabel: string;
};

/** The texts of refusals. */
export type ProtectedUiCopy = {
  /** Tells in a dialog why it was refused. */
  alert: (reasons: readonly AbilityReason[], surface: RefusalSurface) => void;
  tooltip: (reasons: readonly AbilityReason[], surface: RefusalSurface) => string | undefined;
  nonIdealState: (
    reasons: readonly AbilityReason[],
    surface: RefusalSurface,
  ) => { title: string; subtitle?: string; cta?: { label: string; onPress: () => void } };
  permissionHelp: (reasons: readonly AbilityReason[], trigger: PermissionHelpTrigger) => PermissionHelpPayload;
  /** Why a second factor is asked for. */
  stepUpReason?: (reasons: readonly AbilityReason[]) => string | undefined;
};

const wordless: ProtectedUiCopy = {
  alert: () => {},
  tooltip: () => undefined,
  nonIdealState: () => ({ title: '' }),
  permissionHelp: () => ({ triggerLabel: '', title: '', description: '', peopleLabel: () => '', emptyLabel: '' }),
};

const ProtectedUiCopyContext = createContext(wordless);

/** Provides other texts for its children; the application's own come from the provider in `refusalTexts`. */
export const ProtectedUiCopyProvider = ({ copy, children }: { copy: ProtectedUiCopy; children: ReactNode }) => (
  <ProtectedUiCopyContext.Provider value={copy}>{children}</ProtectedUiCopyContext.Provider>
);

export const useProtectedUiCopy = () => useContext(ProtectedUiCopyContext);
