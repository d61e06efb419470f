import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { CompiledQuery, Kysely } from 'kysely';
import { useEffect, useRef } from 'react';
import { useSystem } from '#/library/data/liveQueries';
import { createLogger } from '#/library/logging/createLogger';

type Watched = readonly [sql: string, parameters: readonly unknown[]] | { compile(): CompiledQuery } | null | undefined;

type Options = {
  /** Called once when the watch begins, and after every change of a table that the query reads. */
  onResult: (isChange: boolean) => void;
  buildQuery: Watched | ((db: Kysely<ClinicDatabase>) => Watched);
  isEnabled?: boolean;
};

const logger = createLogger('lists');

const toSql = (watched: Watched) => {
  if (!watched) return undefined;
  if (!('compile' in watched)) return watched;
  const { sql, parameters } = watched.compile();
  return [sql, parameters] as const;
};

/** Tells whenever the tables that a query reads have changed, here or by sync. */
export const useWatchQuery = ({ onResult, buildQuery, isEnabled = true }: Options) => {
  const system = useSystem();
  const latest = useRef(onResult);
  useEffect(() => {
    latest.current = onResult;
  });
  const [sql, parameters] =
    (isEnabled && toSql(typeof buildQuery === 'function' ? buildQuery(system.db) : buildQuery)) || [];
  const latestParameters = useRef(parameters);
  latestParameters.current = parameters;
  // Compared by its SQL text: the query is built anew at every render, perhaps with another "now", but reads the same
  // tables.
  useEffect(() => {
    if (!sql) return;
    const ended = new AbortController();
    let hasBegun = false;
    const onResult = () => {
      latest.current(hasBegun);
      hasBegun = true;
    };
    const values = [...(latestParameters.current ?? [])];
    system.watch(sql, values, { onResult }, { signal: ended.signal }).catch((error) => {
      if (!ended.signal.aborted) logger.error('A list will not notice changes', error);
    });
    return () => ended.abort();
  }, [system, sql]);
};
