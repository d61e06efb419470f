/*
 * Passes requests to open or close permission help through a React context, so that a refused
 * control needn't know who shows it. Without a provider above, both functions do nothing.
 */
import type { AbilityReason } from '@quorvelane/domain/permissions';
import { createContext, useContext } from 'react';
import type { PermissionHelpTrigger } from './protectedUiCopy';

export type PermissionHelpRequest = { reasons: readonly AbilityReason[]; trigger: PermissionHelpTrigger };
export type PermissionHelpController = { open: (request: PermissionHelpRequest) => void; close: () => void };

export const PermissionHelpControllerContext = createContext<PermissionHelpController>({
  open: () => {},
  close: () => {},
});

/** Explains a refusal, and names who can grant the right. */
export const useOpenPermissionHelp = () => useContext(PermissionHelpControllerContext).open;
