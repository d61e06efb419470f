import type { Services } from '../services.ts';
import { perStore } from '../store/perStore.ts';
import { operatorEmails } from './hireOperators.ts';
import { demoEmails } from './team.ts';

/** Which passwords the demonstration gave. Whoever has chosen another one since keeps that. */
const givenPasswordsOf = perStore(({ sqlite, transaction }) => {
  const select = sqlite
    .prepare<[string], string>('select password_hash from demo_passwords where account_id = ?')
    .pluck();
  const write = sqlite.prepare('insert or replace into demo_passwords values (?, ?)');
  return {
    find: (accountId: string) => select.get(accountId),
    write: (accountId: string, hash: string | null) => void transaction(() => write.run(accountId, hash)),
  };
});

const accountsOf = ({ accounts }: Services, emails: readonly string[]) =>
  emails.flatMap((email) => accounts.findAccount({ email }) ?? []);

/** Lets members and operators sign in with this password, but for those who have chosen their own. */
export const givePassword = async (services: Services, password: string): Promise<void> => {
  const { accounts, store } = services;
  const given = givenPasswordsOf(store);
  await Promise.all(
    accountsOf(services, [...demoEmails, ...operatorEmails]).map(async (account) => {
      const isKnown = await accounts.hasPassword(account, password);
      if (!isKnown && account.password_hash && account.password_hash !== given.find(account.id)) return;
      if (!isKnown) await accounts.setPassword(account.id, password);
      given.write(account.id, accounts.requireAccount(account.id).password_hash);
    }),
  );
};

/**
 * Those of the addresses that have an account, apart by whether the password that they were given still lets them in.
 */
export const demoSignIns = (services: Services, emails = demoEmails): { given: string[]; own: string[] } => {
  const passwords = givenPasswordsOf(services.store);
  const members = accountsOf(services, emails).map(({ id, email, password_hash }) => ({
    email: email ?? '',
    isGiven: password_hash === passwords.find(id),
  }));
  return {
    given: members.filter(({ isGiven }) => isGiven).map(({ email }) => email),
    own: members.filter(({ isGiven }) => !isGiven).map(({ email }) => email),
  };
};
