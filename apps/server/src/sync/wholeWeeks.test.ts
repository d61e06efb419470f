import { randomUUID } from 'node:crypto';
import { afterAll, beforeEach, expect, it } from 'vitest';
import { restoreRows } from '../restore/restoreRows.ts';
import type { AnyRow } from '../store/anyRow.ts';
import { makeDevice, type Write } from '../test/makeDevice.ts';
import { startTestServer } from '../test/startTestServer.ts';

const server = await startTestServer();
afterAll(() => server.stop());

type Whose = 'clinic' | 'owner' | 'doctor';
/** "a saturday 08 12": the first word names the row. */
type Week = string[];

let clinic: Awaited<ReturnType<typeof server.makeClinic<'owner' | 'doctor'>>>;
let ids: Map<string, string>;
let device: ReturnType<typeof makeDevice>;
let colleague: ReturnType<typeof makeDevice>;

const deviceOf = (name: 'owner' | 'doctor') => makeDevice(() => server.services, clinic.members[name].userId);

beforeEach(async () => {
  clinic = await server.makeClinic({ owner: ['owner'], doctor: ['doctor'] });
  ids = new Map();
  device = deviceOf('owner');
  colleague = deviceOf('owner');
});

const hoursOf = (whose: Whose) =>
  whose === 'clinic'
    ? ({ table: 'organization_work_schedules', column: 'organization_id', id: clinic.organizationId } as const)
    : ({
        table: 'member_work_schedules',
        column: 'organization_association_id',
        id: clinic.members[whose].memberId,
      } as const);

const write = (whose: Whose, operation: Write[0], period: string): Write => {
  const { table, column, id } = hoursOf(whose);
  const [name = '', day_of_week, start, end] = period.split(' ');
  const rowId = ids.get(whose + name) ?? randomUUID();
  ids.set(whose + name, rowId);
  return [operation, table, rowId, { [column]: id, day_of_week, starts_at: `${start}:00:00`, ends_at: `${end}:00:00` }];
};

/** What a device writes that knows one week and saves another. */
const save = (whose: Whose, known: Week, week: Week): Write[] => [
  ...known.map((period) => write(whose, 'delete', period)),
  ...week.map((period) => write(whose, 'insert', period)),
];

const stored = (whose: Whose): Week => {
  const { table, column, id } = hoursOf(whose);
  const names = new Map([...ids].map(([name, rowId]) => [rowId, name.replace(whose, '')]));
  return (server.services.rows.find(table, { [column]: id }) as AnyRow[])
    .map((row) => [
      names.get(row.id),
      row.day_of_week,
      ...[row.starts_at, row.ends_at].map((at) => `${at}`.slice(0, 2)),
    ])
    .map((words) => words.join(' '))
    .sort();
};

const FIRST = ['a saturday 09 17'];
const SPLIT = ['a saturday 08 12', 'b saturday 16 20', 'c monday 08 12', 'd monday 16 20', 'e friday 09 11'];
const OTHER = ['a saturday 10 14', 'f friday 10 12'];
const SPLIT_IN_WORDS = 'السبت والاثنين ٨:٠٠ ص – ١٢:٠٠ م و٤:٠٠–٨:٠٠ م، الجمعة ٩:٠٠–١١:٠٠ ص';

it.each<[string, Whose, Week, Week, Week, string | undefined]>([
  ['takes the place of one that its sender did not know', 'clinic', FIRST, SPLIT, OTHER, SPLIT_IN_WORDS],
  ['is no news where it is what was saved meanwhile', 'clinic', FIRST, OTHER, OTHER, undefined],
  ['takes the place of a first one that was made meanwhile', 'clinic', [], SPLIT, OTHER, SPLIT_IN_WORDS],
  ['may be empty', 'doctor', FIRST, ['x sunday 09 10'], [], 'الأحد ٩:٠٠–١٠:٠٠ ص'],
  ['ends that a member follows the clinic', 'doctor', FIRST, [], OTHER, 'مثل جدول العيادة'],
  ['opens a clinic that was closed', 'clinic', FIRST, [], OTHER, 'بلا أوقات عمل'],
])('a saved week %s', (_, whose, first, meanwhile, week, told) => {
  device.send(...save(whose, [], first));
  expect(colleague.send(...save(whose, first, meanwhile))).toEqual([]);
  const answer = device.send(...save(whose, first, week));
  expect(stored(whose)).toEqual(week);
  expect(answer.map(({ code }) => code)).toEqual(told ? ['replaced'] : []);
  if (told) expect(answer[0]?.message.replaceAll(/\s/g, ' ')).toContain(`وكان: ${told}.`);
  // From now on this device knows it.
  expect(device.send(...save(whose, week, SPLIT))).toEqual([]);
  expect(stored(whose)).toEqual(SPLIT);
});

it('a saved week is applied once, and answered alike when it comes again', () => {
  colleague.send(...save('clinic', [], FIRST));
  const request = device.draft(...save('clinic', [], OTHER));
  const answer = device.deliver(request);
  expect(answer).toMatchObject([{ code: 'replaced' }]);
  colleague.send(...save('clinic', OTHER, SPLIT));
  expect(device.deliver(request)).toEqual(answer);
  expect(stored('clinic')).toEqual(SPLIT);
});

it('a saved week replaces nobody else’s hours, and the answer names each whose hours were replaced', () => {
  const { rows, store } = server.services;
  const [profile] = rows.find('user_profiles', { user_id: clinic.members.doctor.userId });
  const sami = { user_id: clinic.members.doctor.userId, first_name: 'سامي', last_name: 'خوري' };
  store.transaction(() => rows.write('user_profiles', { ...sami, id: profile?.id ?? randomUUID() }));
  colleague.send(...save('clinic', [], FIRST), ...save('doctor', [], FIRST), ...save('owner', [], SPLIT));
  const answer = device.send(...save('clinic', [], OTHER), ...save('doctor', [], OTHER));
  expect(answer.map(({ message }) => /جدول عمل (.+) الذي/.exec(message)?.[1])).toEqual(['العيادة', 'سامي خوري']);
  expect((['clinic', 'doctor', 'owner'] as const).map(stored)).toEqual([OTHER, OTHER, SPLIT]);
});

it('the update of a single period replaces no week', () => {
  device.send(...save('clinic', [], SPLIT));
  expect(colleague.send(write('clinic', 'update', 'a saturday 07 11'))).toEqual([]);
  expect(stored('clinic')).toEqual(['a saturday 07 11', ...SPLIT.slice(1)]);
});

it('a saved week replaces all hours, even from an older application that does not say what it deletes', () => {
  device.send(...save('clinic', [], FIRST));
  colleague.send(...save('clinic', FIRST, SPLIT));
  const [[operation, table, id] = [], ...inserts] = save('clinic', FIRST, OTHER);
  expect(device.send([operation, table, id] as Write, ...inserts)).toMatchObject([{ code: 'replaced' }]);
  expect(stored('clinic')).toEqual(OTHER);
});

it('a saved week needs the right to the hours that it replaces, and a refusal does not tell them', () => {
  const doctor = deviceOf('doctor');
  const outsider = makeDevice(() => server.services, randomUUID());
  for (const week of [[], SPLIT]) {
    device.send(...save('owner', [], week));
    for (const { send } of [doctor, outsider]) {
      const added = write('owner', 'insert', 'y sunday 09 10');
      for (const writes of [save('owner', ['x sunday 09 10'], []), [added, ['delete', added[1], added[2]] as Write]]) {
        const answer = send(...writes);
        expect(answer.map(({ code }) => code)).toEqual(writes.map(() => 'forbidden'));
        expect(answer[0]?.message).not.toContain('٨:٠٠');
      }
    }
    expect(stored('owner')).toEqual(week);
  }
  expect(doctor.send(...save('doctor', [], OTHER))).toEqual([]);
});

it('the history names whoever saved a week for the hours that it replaced', () => {
  deviceOf('doctor').send(...save('doctor', [], ['x sunday 09 10']));
  device.send(...save('doctor', [], FIRST));
  const history = server.services.store.sqlite
    .prepare('select operation from audit_log where user_organization_association_id = ? order by operation')
    .pluck();
  expect(history.all(clinic.members.owner.memberId)).toEqual(['DELETE', 'INSERT']);
});

it('a week that the server has lost is restored period by period', () => {
  const periods = save('clinic', [], SPLIT).map(([, table_name, id, value = {}]) => ({ table_name, id, value }));
  expect(restoreRows(server.services, clinic.members.owner.userId, periods)).toEqual([]);
  expect(stored('clinic')).toEqual(SPLIT);
});
