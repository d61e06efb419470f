import { DAY_MS } from '@quorvelane/domain/durations';
import type { StoredRow } from '@quorvelane/domain/tables';
import { beganLately } from '../limits/beganLately.ts';
import { networkOf } from '../limits/networkOf.ts';
import { clinicOpeningsOf } from '../onboarding/clinicOpenings.ts';
import { signUpsOf } from '../signUps/signUps.ts';
import { perStore } from '../store/perStore.ts';
import type { SkipReason } from './reminderLog.ts';

/** A family may share a number, and have all its visits on one day. */
const PER_NUMBER = 12;
/** A clinic with fifteen chairs sends some two hundred. */
const PER_CLINIC = 3000;
const PER_YOUNG_OWNER = 400;
/** For all new clinics whose owners opened their accounts behind one address. */
const PER_YOUNG_NETWORK = 1200;

/** Stands for all numbers together. */
const ALL = '';

/**
 * How many messages patients get in a day, and clinics send: anybody can open a clinic and have it write to strangers.
 * What is held back is sent later, if its appointment is still ahead by then.
 *
 * Each clinic has a count of its own for a number, so that nobody can use up another's. Only clinics in their first two
 * weeks share one, in equal parts: the first that writes to a number may send all twelve, and whoever comes second
 * still gets six. Those of one owner count as one clinic, or a stranger would open some more; and since accounts cost
 * nothing either, those from one network share what they may send in the same way. The counts are kept in the database:
 * they are about money and about people's peace, and servers restart often.
 */
export const dailyLimitsOf = perStore((store) => {
  const { sqlite } = store;
  const forget = sqlite.prepare<[string]>('delete from daily_messages where until <= ?');
  const select = sqlite
    .prepare<[string, string], number>('select messages from daily_messages where recipient = ? and sender = ?')
    .pluck();
  const countOthers = sqlite
    .prepare<[string, string], number>(
      'select count(*) from daily_messages where recipient = ? and is_young = 1 and sender <> ?',
    )
    .pluck();
  const add = sqlite.prepare<{ recipient: string; sender: string; is_young: 0 | 1; until: string }>(`
    insert into daily_messages values (@recipient, @sender, @is_young, 1, @until)
    on conflict do update set messages = messages + 1
  `);

  const giveBack = sqlite.prepare<[string, string]>(
    'update daily_messages set messages = messages - 1 where recipient = ? and sender = ?',
  );

  const senderOf = ({ id, created_at }: StoredRow<'organizations'>, now: Date) => {
    const isYoung = beganLately({ created_at }, now.getTime());
    const sender = (isYoung && clinicOpeningsOf(store).find(id)?.created_by) || id;
    const address = isYoung ? signUpsOf(store).find(sender)?.address : undefined;
    return { isYoung, sender, network: address ? `from ${networkOf(address)}` : undefined };
  };

  return {
    /** Counts a message, or says why it must wait. To be called in the transaction that sends it. */
    take: (clinic: StoredRow<'organizations'>, number: string, now: Date): SkipReason | undefined => {
      forget.run(now.toISOString());
      const { isYoung, sender, network } = senderOf(clinic, now);
      const sentTo = (recipient: string) => select.get(recipient, sender) ?? 0;
      const hasSpent = (recipient: string, most: number) => {
        const sharers = isYoung ? 1 + (countOthers.get(recipient, sender) ?? 0) : 1;
        return sentTo(recipient) >= Math.floor(most / sharers);
      };

      if (hasSpent(number, PER_NUMBER)) return 'skipped_number_limit';
      if (sentTo(ALL) >= (isYoung ? PER_YOUNG_OWNER : PER_CLINIC)) return 'skipped_clinic_limit';
      if (network && hasSpent(network, PER_YOUNG_NETWORK)) return 'skipped_clinic_limit';
      const count = {
        sender,
        is_young: isYoung ? 1 : 0,
        until: new Date(now.getTime() + DAY_MS).toISOString(),
      } as const;
      for (const recipient of [number, ALL, ...(network ? [network] : [])]) add.run({ ...count, recipient });
      return undefined;
    },

    /** For a message that was counted, but could not be sent yet. */
    giveBack: (clinic: StoredRow<'organizations'>, number: string, now: Date): void => {
      const { sender, network } = senderOf(clinic, now);
      for (const recipient of [number, ALL, ...(network ? [network] : [])]) giveBack.run(recipient, sender);
    },
  };
});
