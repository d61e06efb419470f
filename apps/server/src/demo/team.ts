import type { Enum } from '@quorvelane/domain/enums';
import type { Services } from '../services.ts';

export type Colleague = {
  key: string;
  first_name: string;
  last_name: string;
  gender: Enum<'user_gender'>;
  roles: readonly Enum<'user_organization_roles'>[];
  signsIn?: true;
};

export const TEAM: readonly Colleague[] = [
  { key: 'owner', first_name: 'رنا', last_name: 'الحلبي', gender: 'f', roles: ['owner', 'doctor'], signsIn: true },
  { key: 'doctor', first_name: 'سامر', last_name: 'عيد', gender: 'm', roles: ['doctor'], signsIn: true },
  { key: 'assistant', first_name: 'هدى', last_name: 'منصور', gender: 'f', roles: ['assistant'], signsIn: true },
  { key: 'second-doctor', first_name: 'فادي', last_name: 'خوري', gender: 'm', roles: ['doctor'] },
];

const emailOf = ({ key }: Colleague) => `${key}@demo.quorvelane.test`;

/** Who can sign in, the owner first. */
export const demoEmails = TEAM.filter(({ signsIn }) => signsIn).map(emailOf);

/** The users of a team, with accounts made where there are none. Nobody can sign in before a password is given. */
export const openAccounts = async (
  { accounts }: Services,
  team: readonly Colleague[],
  password?: string,
): Promise<string[]> => {
  const users: string[] = [];
  for (const colleague of team) {
    const email = emailOf(colleague);
    const secret = colleague.signsIn ? password : undefined;
    const known = accounts.findAccount({ email });
    const account = known ?? (await accounts.createAccount({ email, confirmed: true, password: secret }));
    if (known && secret && !(await accounts.hasPassword(known, secret))) await accounts.setPassword(known.id, secret);
    users.push(account.id);
  }
  return users;
};

/** Gives a team its names; the welcome of a new user is behind them. */
export const introduce = ({ rows }: Services, team: readonly Colleague[], users: readonly string[]) => {
  for (const [index, { first_name, last_name, gender }] of team.entries()) {
    const [profile] = rows.find('user_profiles', { user_id: users[index] });
    const [preferences] = rows.find('user_preferences', { user_id: users[index] });
    if (profile) rows.write('user_profiles', { ...profile, first_name, last_name, gender, title: 'dr' });
    if (preferences) rows.write('user_preferences', { ...preferences, onboarding_completed: 1 });
  }
};
