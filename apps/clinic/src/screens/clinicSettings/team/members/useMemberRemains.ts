import { useCallback } from 'react';
import { useSystem } from '#/library/data/liveQueries';
import { useLocale } from '#/library/locale/LocaleProvider';
import { createLogger } from '#/library/logging/createLogger';
import { countComingVisits } from '#/records/appointments/comingVisits';
import { createBuildMemberLeftQuery } from '#/records/money/memberShare/createBuildMemberLeftQuery';
import { useOwedNote } from '#/records/money/useOwedNote';
import { useCompleteBills } from '#/records/treatments/list/useTreatmentViewer';
import { useVisiblePrices } from '#/records/treatments/treatmentAbilities';

const logger = createLogger('TeamMembers');

export type ReadMemberRemains = (memberId: string) => Promise<{ visitCount: number; note: string }>;

/**
 * Returns a function that reads the coming appointments of a member and what the clinic owes them, as far as the viewer
 * may see it. `note` is the text about both for the question whether to disable the member.
 */
export const useMemberRemains = (): ReadMemberRemains => {
  const { db } = useSystem();
  const { numberFormatter } = useLocale();
  const owedNote = useOwedNote();
  const bills = useCompleteBills();
  const prices = useVisiblePrices();
  const seesOwed = bills.others && prices.others;

  return useCallback(
    async (memberId) => {
      try {
        const [visitCount, owed] = await Promise.all([
          countComingVisits(db, memberId),
          seesOwed && owedNote(createBuildMemberLeftQuery(memberId)),
        ]);
        const visits =
          visitCount === 1
            ? 'موعده القادم يبقى في التقويم حتى يتولّاه غيره.'
            : `مواعيده القادمة (${numberFormatter.format(visitCount)}) تبقى في التقويم حتى يتولّاها غيره.`;
        const note = [visitCount > 0 && visits, owed].filter(Boolean).join(' ');
        return { visitCount, note: note && ` ${note}` };
      } catch (error) {
        logger.warn('What a member leaves behind was not read', error);
        return { visitCount: 0, note: '' };
      }
    },
    [db, numberFormatter, owedNote, seesOwed],
  );
};
