/*
 * Holds one observable boolean for each remote flag. While the module loads, each flag takes its
 * first value from the stored answers and enters itself in a shared list, which a refresh later
 * walks to set every observable from the flag client. Both ways use the same test: only a real
 * boolean counts, and anything else gives the flag's fallback. Resolvers stand between a value and
 * its reader, and one of them lets a global overrule it.
 */
import { type Observable, observable } from '@legendapp/state';
import type { RemoteFlagKey } from '@quorvelane/domain/remoteFlags';
import { knownFlags$ } from './knownFlags';

type RemoteFlag = { key: RemoteFlagKey; fallback: boolean; value$: Observable<boolean> };

/**
 * Filled by `remoteFlag` as the constants below are made; a flag made in another way would miss
 * every refresh.
 */
const remoteFlags: RemoteFlag[] = [];

/**
 * A variant name is no yes: "variant-b" with the fallback false gives false. A plain false wins
 * over a fallback of true.
 */
const plainAnswer = (answer: unknown, fallback: boolean) => (typeof answer === 'boolean' ? answer : fallback);

const remoteFlag = (key: RemoteFlagKey, fallback = false) => {
  // `peek` takes the stored answer once, without tracking, so a later change in the store does not
  // move this value by itself.
  const value$ = observable<boolean>(plainAnswer(knownFlags$.peek()[key], fallback));
  remoteFlags.push({ key, fallback, value$ });
  return value$;
};

export const isFrontendTransactionalUploadEnabled$ = remoteFlag('enable_frontend_transactional_upload');
export const isOrgScheduleCalendarEditorEnabled$ = remoteFlag('enable_org_schedule_calendar_editor');
export const isSupportInboxEnabled$ = remoteFlag('enable_support_inbox');
export const isAiChatEnabled$ = remoteFlag('enable_ai_chat');
export const isTasksRemindersEnabled$ = remoteFlag('enable_tasks_reminders');
export const isOsCameraCaptureEnabled$ = remoteFlag('enable_os_camera_capture');
export const isTransferNotificationActionsEnabled$ = remoteFlag('enable_transfer_notification_actions');
export const isPrimaryTakePictureButtonEnabled$ = remoteFlag('primary_take_picture_button');
export const isApkSelfUpdatesEnabled$ = remoteFlag('enable_apk_self_updates');
export const isTransactionTotalsEnabled$ = remoteFlag('enable_transaction_totals');
export const isCustomWalletsEnabled$ = remoteFlag('enable_custom_wallets');
export const isWalletsSettingsEnabled$ = remoteFlag('enable_wallets_settings');
export const isCrossCurrencyWalletTransfersEnabled$ = remoteFlag('enable_cross_currency_wallet_transfers');
export const isHideOffHoursEnabled$ = remoteFlag('enable_hide_off_hours');
export const isPrayerTimesEnabled$ = remoteFlag('enable_prayer_times');
export const isMemberSchedulesEnabled$ = remoteFlag('enable_member_schedules');
/**
 * An observable like its neighbours, not a hook, despite the `use` in its name.
 */
export const useLegacyAppointmentFilters$ = remoteFlag('use_legacy_appointment_filters');
export const isMonthPaidBasisChoiceEnabled$ = remoteFlag('enable_month_paid_basis_choice');
export const isLabMonthPaidBasisChoiceEnabled$ = remoteFlag('enable_lab_month_paid_basis_choice');
export const isOfflineByDefaultEnabled$ = remoteFlag('enable_offline_by_default');
export const isInstallBannerDismissEnabled$ = remoteFlag('enable_install_banner_dismiss');
/**
 * The one flag here that is on without an answer; a plain false switches it off.
 */
export const isOnboardingMapLocationEnabled$ = remoteFlag('onboarding_map_location', true);

/** Readers pass a flag's value through its resolver, the place for whatever may overrule the flag. */
const asObserved = (value: boolean) => value;

/**
 * These names all share one function, so a flag that needs an override must get a function of its
 * own, as the last resolver has.
 */
export const resolveOrgScheduleCalendarEditorEnabled = asObserved;
export const resolveSupportInboxEnabled = asObserved;
export const resolveAiChatEnabled = asObserved;
export const resolveTasksRemindersEnabled = asObserved;
export const resolveApkSelfUpdatesEnabled = asObserved;
export const resolveTransactionTotalsEnabled = asObserved;
export const resolveCustomWalletsEnabled = asObserved;
export const resolveWalletsSettingsEnabled = asObserved;
export const resolveCrossCurrencyWalletTransfersEnabled = asObserved;
export const resolvePrayerTimesEnabled = asObserved;
export const resolveMemberSchedulesEnabled = asObserved;
export const resolveMonthPaidBasisChoiceEnabled = asObserved;
export const resolveLabMonthPaidBasisChoiceEnabled = asObserved;
export const resolveOfflineByDefaultEnabled = asObserved;
export const resolveInstallBannerDismissEnabled = asObserved;
export const resolveOnboardingMapLocationEnabled = asObserved;

export const resolveUseLegacyAppointmentFilters = (value: boolean) => {
  if (typeof window === 'undefined') return value;
  const forced = (globalThis as Record<string, unknown>).__E2E_FORCE_LEGACY_APPOINTMENT_FILTERS__;
  // A forced false counts as much as a forced true; a missing global or a string such as "false"
  // leaves the flag's value.
  return typeof forced === 'boolean' ? forced : value;
};

type FlagClient = { getFeatureFlag?: (key: string) => unknown };

const readFlag = (client: FlagClient, key: string) => {
  try {
    return client.getFeatureFlag?.(key);
  } catch {
    // Undefined is no boolean, so this key gets its fallback and the loop goes on to the next
    // flag.
    return undefined;
  }
};

/** Takes over what the flag service says; where it gives no plain yes or no, the default holds. */
export const refreshFeatureFlags = (client: FlagClient) => {
  // A flag without an answer goes back to its fallback, not to the value it had. The stored
  // answers are left as they are.
  for (const { key, fallback, value$ } of remoteFlags) value$.set(plainAnswer(readFlag(client, key), fallback));
};
