/*
 * Joins two live queries into the list of alerts: one reads the alerts page by page, the other
 * reads the texts for the alerts loaded so far. An alert is held back until its texts are known,
 * and the loading flags stay set meanwhile, so callers see neither rows without their texts nor an
 * empty list too early.
 */
import { ALERT_TRANSLATIONS_QUERY_KEY, SYSTEM_ALERTS_QUERY_KEY } from '@quorvelane/superadmin-db/createSuperadminDb';
import type { AlertTranslation, SystemAlert } from '@quorvelane/superadmin-db/tables';
import { inArray, useLiveInfiniteQuery, useLiveQuery } from '@tanstack/react-db';
import { useMemo, useRef } from 'react';
import { useSuperadminDb } from '../frame/SuperadminDbContext';

const PAGE_SIZE = 25;

type Text = Pick<AlertTranslation, 'alert_id' | 'locale' | 'message'>;
export type SystemAlertListItem = SystemAlert & { translations: readonly Omit<Text, 'alert_id'>[] };

/** The alerts' texts. `textsOf` returns null for an alert whose texts are still loading. */
const useTexts = (ids: readonly string[]) => {
  // `attempt` is part of both query keys, so a new attempt starts both queries afresh.
  const { attempt, collections } = useSuperadminDb();
  const {
    data = [],
    isLoading,
    isError,
  } = useLiveQuery({
    queryKey: [...ALERT_TRANSLATIONS_QUERY_KEY, ids, attempt],
    // Without alerts there is nothing to look up, and returning undefined leaves the query
    // switched off.
    query: (query) =>
      ids.length === 0
        ? undefined
        : query
            .from({ text: collections.alertTranslations })
            .where(({ text }) => inArray(text.alert_id, [...ids]))
            .select(({ text }) => ({ alert_id: text.alert_id, locale: text.locale, message: text.message })),
  });
  // The query starts anew when an alert comes or goes, and has hardly any texts at first: the former ones fill the gap.
  const read = useRef<{ ids: ReadonlySet<string>; texts: readonly Text[] }>({ ids: new Set(), texts: [] });
  // Replaced only by a finished read, so the ids kept are those whose texts are fully known,
  // including alerts that have none.
  if (!isLoading) read.current = { ids: new Set(ids), texts: data };
  const former = read.current;
  const textsOf = useMemo(() => {
    const textsIn = (texts: readonly Text[], id: string) =>
      texts.filter(({ alert_id }) => alert_id === id).map(({ locale, message }) => ({ locale, message }));
    // If C joins A and B, the former texts serve A and B while the new query loads, and C gives
    // null. An alert known to have no texts gives an empty list instead, and so is still shown.
    return (id: string) => {
      const found = textsIn(data, id);
      if (found.length > 0) return found;
      return former.ids.has(id) ? textsIn(former.texts, id) : null;
    };
  }, [data, former]);
  return { textsOf, isError };
};

/** All alerts with their texts, the one changed last first. */
export const useSystemAlertsAdminList = () => {
  const { attempt, collections } = useSuperadminDb();
  // The id as a second order gives alerts changed at the same moment a fixed sequence; otherwise a
  // page boundary among them could repeat or skip one.
  const { data, fetchNextPage, hasNextPage, isFetchingNextPage, isLoading, isError } = useLiveInfiniteQuery(
    (query) =>
      query
        .from({ alert: collections.systemAlerts })
        .orderBy(({ alert }) => alert.updated_at, 'desc')
        .orderBy(({ alert }) => alert.id, 'desc'),
    { queryKey: [...SYSTEM_ALERTS_QUERY_KEY, attempt], pageSize: PAGE_SIZE },
  );
  const texts = useTexts(data.map(({ id }) => id));
  const { textsOf } = texts;
  const alerts = useMemo<SystemAlertListItem[]>(
    () =>
      data.flatMap((alert) => {
        const translations = textsOf(alert.id);
        return translations ? [{ ...alert, translations }] : [];
      }),
    [data, textsOf],
  );
  // With 50 alerts loaded and texts for only the first 25, 25 rows are shown and the next page
  // still counts as being fetched. On the first page no rows are ready yet, and the list counts as
  // loading.
  const isIncomplete = alerts.length < data.length;
  return {
    alerts,
    fetchNextPage,
    hasNextPage,
    isFetchingNextPage: isFetchingNextPage || isIncomplete,
    isLoading: isLoading || isIncomplete,
    hasFailed: isError || texts.isError,
  };
};
