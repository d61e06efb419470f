import { observable, when } from '@legendapp/state';
import { parseRoles } from '@quorvelane/domain/permissions';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useForm } from 'react-final-form';
import { fillIn } from '#/components/forms/fieldKit/fillIn';
import { required } from '#/components/forms/validators';
import { useSystem } from '#/library/data/liveQueries';
import { createLogger } from '#/library/logging/createLogger';
import { createBuildLastSharesQuery } from './createBuildLastSharesQuery';
import { DEFAULT_PROFIT_SHARE, type TreatmentRecord } from './treatmentRecord';

const logger = createLogger('useShares');

const PROFIT = 'assigned_organization_member_profit_share';
const EXPENSE = 'assigned_organization_member_expense_share';

type Options = {
  opened: TreatmentRecord;
  doctorId: string | null | undefined;
  /** The treatment had no doctor before, and the user may edit the shares. */
  isFirstDoctor: boolean;
};

/** The initial shares of a doctor: those of their last treatment; for an owner, all; else undefined, to be chosen. */
const readFirstShares = async (db: Kysely<ClinicDatabase>, doctorId: string) => {
  const last = await createBuildLastSharesQuery(doctorId)(db).executeTakeFirst();
  if (last) return { profit: last[PROFIT], expense: last[EXPENSE] ?? 0 };
  const member = db.selectFrom('user_organization_associations').select('roles').where('id', '=', doctorId);
  const roles = parseRoles((await member.executeTakeFirst())?.roles);
  return roles.includes('owner') ? { profit: 1, expense: 1 } : undefined;
};

/**
 * The doctor's shares of profit and expenses; the latter can be tied to the former. Choosing the first doctor fills in
 * the shares of their last treatment. If there is none, the user must choose, so that an untouched slider never
 * decides.
 */
export const useShares = ({ opened, doctorId, isFirstDoctor }: Options) => {
  const form = useForm<TreatmentRecord>();
  const { db } = useSystem();
  const emptyProfit = isFirstDoctor ? null : DEFAULT_PROFIT_SHARE;
  const emptyExpense = isFirstDoctor ? null : 0;
  const [isSame, setIsSame] = useState((opened[EXPENSE] ?? emptyExpense) === (opened[PROFIT] ?? emptyProfit));

  /** The doctor whose first shares were looked up; null once they aren't asked for any more. */
  const [lookedUp$] = useState(() => observable<string | null>(''));

  const formerDoctor = useRef<string>(undefined);
  const fillInFirstShares = useEffectEvent(async (id: string, isStale: () => boolean) => {
    if (!opened.id && id === opened.assigned_organization_member_id && typeof opened[PROFIT] === 'number') {
      // Shares in the initial values take precedence.
      fillIn(form, { [PROFIT]: opened[PROFIT], [EXPENSE]: opened[EXPENSE] ?? 0 });
      return;
    }
    const before = form.getState().values[PROFIT];
    const isChosenBefore = !formerDoctor.current && typeof before === 'number' && before !== opened[PROFIT];
    formerDoctor.current = id;
    if (isChosenBefore) return;
    const first = await readFirstShares(db, id).catch((error) =>
      logger.warn('The last shares could not be read', error),
    );
    if (isStale() || form.getState().values[PROFIT] !== before) return;
    const { profit, expense } = first ?? { profit: null, expense: null };
    setIsSame(profit === expense);
    fillIn(form, { [PROFIT]: profit, [EXPENSE]: expense });
  });
  useEffect(() => {
    if (!isFirstDoctor) lookedUp$.set(null);
    if (!isFirstDoctor || !doctorId) return;
    let isOver = false;
    void fillInFirstShares(doctorId, () => isOver).then(() => isOver || lookedUp$.set(doctorId));
    return () => {
      isOver = true;
      lookedUp$.set('');
    };
  }, [isFirstDoctor, doctorId, lookedUp$]);
  useEffect(() => () => lookedUp$.set(null), [lookedUp$]);

  const doctorNow = () => form.getState().values.assigned_organization_member_id;
  const isLookedUp = () => [doctorNow() || '', null].includes(lookedUp$.get());
  /** Whoever chooses a doctor and saves at once, on a slow device, gets neither an error nor the former one's shares. */
  const validate = (name: typeof PROFIT | typeof EXPENSE) => (share: number | null | undefined) => {
    if (!isFirstDoctor || !doctorNow()) return undefined;
    const judge = () => (lookedUp$.peek() ? required(form.getState().values[name]) : undefined);
    return isLookedUp() ? required(share) : when(isLookedUp).then(judge);
  };
  const validateExpense = validate(EXPENSE);
  return {
    isSame,
    emptyProfit,
    emptyExpense,
    validateProfit: validate(PROFIT),
    // Tied to the profit share, it would only repeat that field's error.
    validateExpense: (share: number | null | undefined) => (isSame ? undefined : validateExpense(share)),
    chooseProfit: (share: number) => {
      if (isSame) form.change(EXPENSE, share);
    },
    chooseExpense: () => setIsSame(false),
    follow: (isFollowing: boolean) => {
      setIsSame(isFollowing);
      if (isFollowing) form.change(EXPENSE, form.getFieldState(PROFIT)?.value ?? emptyProfit);
    },
  };
};
