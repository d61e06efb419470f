import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { useCallback } from 'react';
import { useAmountsText } from '#/components/money/useAmountsText';
import { useSystem } from '#/library/data/liveQueries';

type Left = { currency: string; left: number };
type BuildLeftQuery = (db: Kysely<ClinicDatabase>) => { execute: () => Promise<Left[]> };

/**
 * Reads what the clinic still owes somebody, and says it, for the question before they go out of sight; empty if it owes
 * nothing.
 */
export const useOwedNote = () => {
  const { db } = useSystem();
  const amountsText = useAmountsText();
  return useCallback(
    async (buildQuery: BuildLeftQuery) => {
      const rows = await buildQuery(db).execute();
      const owed = amountsText(rows.map(({ left, currency }) => ({ amount: left, currency })));
      return owed && `ما زال له عند العيادة ${owed}.`;
    },
    [db, amountsText],
  );
};
