/*
 * Joins the live rows on notes and dismissals with the user's permissions and currencies, and
 * gives the layer its entries, its flags and two functions that write. The writes don't touch the
 * entries directly: a stored view or dismissal comes back through the live queries. Two refs keep
 * the same thing from being written twice in the meantime.
 */
import type { Ability } from '@quorvelane/domain/permissions';
import { useMemo, useRef } from 'react';
import { parseJsonArray } from '#/library/data/dbHelpers';
import { useLiveQuery, useSystem, useSystemStatus } from '#/library/data/liveQueries';
import { hasSyncedSinceStart } from '#/library/data/syncStatus';
import { useIsDisconnected } from '#/library/data/useIsDisconnected';
import { useEnabledCurrencies } from '#/library/locale/clinicCurrencies';
import { createLogger } from '#/library/logging/createLogger';
import { useAbilityChecker } from '#/library/permissions/abilityChecker';
import { useUser } from '#/library/user/userContext';
import { createBuildDismissedTipsQuery, createBuildTipsQuery, type TipRow } from './createBuildTipsQuery';
import { intrusiveTipTypesToRecord, selectWhatsNewItems, shouldAutoOpenWhatsNew } from './selectWhatsNewItems';
import { whatsNewItems } from './whatsNewItems';
import { saveDismissedTips, saveTipView } from './whatsNewWrites';

const logger = createLogger('whatsNew');
/**
 * One shared array, so that the entries aren't computed again on each render while the query has
 * no data.
 */
const NO_ROWS: readonly TipRow[] = [];

/** Whether it is known what was closed on other devices: after a sync, or without a network, when nothing will come. */
const useIsUpToDate = () => {
  const hasSynced = hasSyncedSinceStart(useSystemStatus());
  // The hook stands before `||`, so it runs on every render whatever the other value is.
  return useIsDisconnected() || hasSynced;
};

/** The notes on what is new for this reader, and what they have seen of them. */
export const useWhatsNew = () => {
  const { db } = useSystem();
  const { userId } = useUser();
  const checker = useAbilityChecker();
  const currencies = useEnabledCurrencies();
  const isUpToDate = useIsUpToDate();
  const tips = useLiveQuery(
    useMemo(() => createBuildTipsQuery(userId), [userId]),
    'whatsNew:tips',
  ).data;
  const preferences = useLiveQuery(
    useMemo(() => createBuildDismissedTipsQuery(userId), [userId]),
    'whatsNew:dismissed',
  ).data;

  const rows = tips ?? NO_ROWS;
  const entries = useMemo(() => {
    // Until there is a checker every ability counts as refused, so notes that need one stay
    // hidden.
    const can = (ability: Ability) => checker?.check(ability).ok ?? false;
    return selectWhatsNewItems({
      registry: whatsNewItems,
      rows,
      context: { can, currencies },
      nowMs: Date.now(),
    });
  }, [rows, checker, currencies]);
  const own = preferences?.[0];
  // Depends on the stored text, not on the row, so a new row object with the same text keeps the
  // list.
  const dismissedTipTypes = useMemo(() => parseJsonArray(own?.dismissed), [own?.dismissed]);

  // A new device has no rows until they are downloaded.
  const isRead = rows.length > 0 && preferences !== undefined;

  // Tips whose view is being written or was written since mounting. The layer may ask again before
  // the live query brings the view.
  const beingRecorded = useRef(new Set<string>());
  const hasDismissed = useRef(false);
  // Opening by itself needs data that is both loaded and up to date, while showing the notes needs
  // only loaded data. Without intrusive entries `isDismissed` is true.
  return {
    entries,
    isRead,
    shouldAutoOpen: isRead && isUpToDate && shouldAutoOpenWhatsNew({ entries, dismissedTipTypes }),
    /** Whether all notes that open by themselves were closed, here or on another device. */
    isDismissed: entries.every(({ item, isIntrusive }) => !isIntrusive || dismissedTipTypes.includes(item.tipType)),
    markViewed: (tipId: string) => {
      if (beingRecorded.current.has(tipId)) return;
      beingRecorded.current.add(tipId);
      saveTipView(db, { tip_id: tipId, user_id: userId }).catch((error) => {
        // Frees the tip after a failure, so that showing its page again retries the write.
        beingRecorded.current.delete(tipId);
        logger.error("Failed to record What's New view", error);
      });
    },
    dismissIntrusiveAutoOpen: () => {
      // Without a preferences row there is nothing to update, and without tip rows the stored list
      // would be overwritten with an empty one.
      if (hasDismissed.current || !own || rows.length === 0) return;
      hasDismissed.current = true;
      const closed = intrusiveTipTypesToRecord({ rows, entries, alreadyDismissed: dismissedTipTypes });
      saveDismissedTips(db, own.id, closed).catch((error) => {
        // Lets a later closing try again.
        hasDismissed.current = false;
        logger.error("Failed to record What's New intrusive dismissal", error);
      });
    },
  };
};
