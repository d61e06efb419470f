/*
 * Combines feature flags with permissions to decide which wallet features are on. The hooks
 * subscribe to the flags, so components render again when one changes.
 */
import { observable } from '@legendapp/state';
import { useValue } from '@legendapp/state/react';
import {
  isCrossCurrencyWalletTransfersEnabled$,
  isCustomWalletsEnabled$,
  isWalletsSettingsEnabled$,
  resolveCrossCurrencyWalletTransfersEnabled,
  resolveCustomWalletsEnabled,
  resolveWalletsSettingsEnabled,
} from '#/library/flags/featureFlags';
import { useCanAny } from '#/library/permissions/useCan';

/** Whether a clinic may have wallets besides the default wallets of its currencies. */
export const useCustomWalletsEnabled = () => resolveCustomWalletsEnabled(useValue(isCustomWalletsEnabled$));

/**
 * The settings need both flags: with custom wallets off, they stay off whatever their own flag
 * says.
 */
export const areWalletsSettingsEnabled$ = observable(
  () =>
    resolveCustomWalletsEnabled(isCustomWalletsEnabled$.get()) &&
    resolveWalletsSettingsEnabled(isWalletsSettingsEnabled$.get()),
);
export const useWalletsSettingsEnabled = () => useValue(areWalletsSettingsEnabled$);

export const useCrossCurrencyWalletTransfersEnabled = () =>
  resolveCrossCurrencyWalletTransfersEnabled(useValue(isCrossCurrencyWalletTransfersEnabled$));

export const useCanSeeWalletsSettings = () => {
  const { ok } = useCanAny([
    { on: 'wallets', action: 'manage_any' },
    { on: 'wallets', action: 'add' },
    { on: 'wallets', action: 'edit' },
    { on: 'wallets', action: 'delete' },
  ]);
  // The hook stands before `ok`, because `&&` would skip it while `ok` is false, and React needs
  // the same hooks on each render.
  return useWalletsSettingsEnabled() && ok;
};
