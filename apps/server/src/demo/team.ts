import { userMetadataOf } from '../auth/userMetadata.ts';
import { type Colleague, FAMILIES, MEN, WOMEN } from '../sampleClinics/content/people.ts';
import type { Services } from '../services.ts';
import { RECEPTIONIST, TEAM } from './content/people.ts';

/** The people of a clinic with so many doctors; the owner is one of them. */
export const makeTeam = (doctors: number): readonly Colleague[] => [
  ...TEAM,
  ...Array.from({ length: Math.max(0, doctors - 3) }, (_, index): Colleague => {
    const [names, gender] = index % 2 ? ([MEN, 'm'] as const) : ([WOMEN, 'f'] as const);
    const first_name = names[index % names.length] ?? '';
    const last_name = FAMILIES[(index * 7) % FAMILIES.length] ?? '';
    return { key: `doctor-${index + 4}`, first_name, last_name, gender, roles: ['doctor'] };
  }),
];

const STAFF = 25;
/** One in so many works there no more. */
const LEAVING = 5;

/** Who helps the doctors of a large clinic. */
export const makeStaff = (): readonly Colleague[] =>
  Array.from({ length: STAFF }, (_, index): Colleague => {
    const [names, gender] = index % 3 ? ([WOMEN, 'f'] as const) : ([MEN, 'm'] as const);
    return {
      key: `staff-${index + 1}`,
      first_name: names[(index * 11 + 3) % names.length] ?? '',
      last_name: FAMILIES[(index * 13 + 5) % FAMILIES.length] ?? '',
      gender,
      roles: [index % 8 === 0 ? 'admin' : 'assistant'],
      ...(index % LEAVING === 2 ? { hasLeft: true } : {}),
    };
  });

export const emailOf = ({ key }: Pick<Colleague, 'key'>) => `${key}@demo.quorvelane.test`;

/** Who can sign in, the owner first. */
export const demoEmails = [...TEAM, RECEPTIONIST].filter(({ signsIn }) => signsIn).map(emailOf);

const openAccount = ({ accounts, store }: Services, colleague: Colleague): string => {
  const email = emailOf(colleague);
  const known = accounts.findAccount({ email });
  if (known) return known.id;
  const { id } = accounts.addAccount({ email, confirmed: true });
  userMetadataOf(store).merge(id, { terms_accepted_at: new Date().toISOString() });
  return id;
};

/** The users of a team, with accounts made where there are none. They have no password yet. */
export const openAccounts = (services: Services, team: readonly Colleague[]): string[] =>
  team.map((colleague) => openAccount(services, colleague));
