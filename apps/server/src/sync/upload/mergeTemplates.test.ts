/*
 * Lets two owners of a clinic save versions of one form template from their own devices, and
 * checks what the server makes of them. Before each test a new template gets a first version,
 * dated an hour ago, whose id is in `opened`. Later saves can name the version they were made from
 * and are dated in the past, so that the order of saving can differ from that of arrival. The
 * newest version by `created_at` is the result, and the number of versions shows whether a merged
 * one was added.
 */
import { randomUUID } from 'node:crypto';
import { MINUTE_MS } from '@quorvelane/domain/durations';
import { afterAll, beforeEach, expect, it } from 'vitest';
import { makeDevice } from '../../test/makeDevice.ts';
import { startTestServer } from '../../test/startTestServer.ts';

const server = await startTestServer();
afterAll(() => server.stop());

const { rows } = server.services;
const TABLE = 'form_template_versions';
const SMOKING = { linkId: 'smoking', text: 'التدخين', type: 'choice', answerOption: ['no', 'yes'].map(option) };
const ALLERGY = { linkId: 'allergy', text: 'الحساسية', type: 'string' };

/**
 * Must stay a function declaration: `SMOKING` above calls it while the module loads, which works
 * only because it is hoisted.
 */
function option(code: string) {
  return { valueCoding: { code, display: code } };
}

let desk: ReturnType<typeof makeDevice>;
let tablet: ReturnType<typeof makeDevice>;
let template: string;
let opened: string;

/** Saves the template as it was some minutes ago; returns its version, and what the device was told. */
const save = (device: typeof desk, minutesAgo: number, item: object[], from?: string, title = 'زيارة أولى') => {
  const id = randomUUID();
  const told = device.send([
    'insert',
    TABLE,
    id,
    {
      form_template_id: template,
      questionnaire_json: JSON.stringify({ title, item, ...(from && { derivedFrom: [from] }) }),
      created_at: new Date(Date.now() - minutesAgo * MINUTE_MS).toISOString(),
    },
  ]);
  return { id, told };
};
const versions = () =>
  rows
    .find(TABLE, { form_template_id: template })
    .toSorted((a, b) => String(b.created_at).localeCompare(String(a.created_at)));
const current = () => JSON.parse(versions()[0]?.questionnaire_json ?? '');

beforeEach(async () => {
  const { members, organizationId } = await server.makeClinic({ owner: ['owner'], partner: ['owner'] });
  [desk, tablet] = [members.owner, members.partner].map(({ userId }) => makeDevice(() => server.services, userId)) as [
    typeof desk,
    typeof desk,
  ];
  template = randomUUID();
  desk.send(['insert', 'form_templates', template, { organization_id: organizationId, type: 'patient' }]);
  opened = save(desk, 60, [SMOKING, ALLERGY]).id;
});

// The desk's save is dated 20 minutes ago, so 10 makes the tablet's the later one and 30 the
// earlier, though it arrives last in both cases.
it.each([
  ['after', 10],
  ['before', 30],
])('keeps what both have changed of a template when the save that arrives last was made %s the other', (_, ago) => {
  const added = { linkId: 'medicines', text: 'الأدوية', type: 'string' };
  const pregnant = { linkId: 'pregnant', text: 'هل من حمل؟', type: 'boolean' };
  const often = { ...SMOKING, answerOption: [...SMOKING.answerOption, option('often')] };
  const rare = { ...SMOKING, text: 'هل تدخّن؟', answerOption: [...SMOKING.answerOption, option('rare')] };
  save(desk, 20, [often, ALLERGY, added], opened);
  const late = save(tablet, ago, [rare, pregnant], opened, 'زيارة');
  expect(late.told).toEqual([]);

  const { title, item } = current();
  expect(title).toBe('زيارة');
  // No write in this test names the template itself, so its name must come from the title of the
  // merged version.
  expect(rows.read('form_templates', template)?.name).toBe('زيارة');
  // `ALLERGY` is gone, since the tablet left it out and the desk had not changed it.
  expect(item.map(({ linkId }: typeof ALLERGY) => linkId).toSorted()).toEqual(['medicines', 'pregnant', 'smoking']);
  expect(item[0].text).toBe('هل تدخّن؟');
  expect(item[0].answerOption.map(({ valueCoding }: ReturnType<typeof option>) => valueCoding.code).toSorted()).toEqual(
    ['no', 'often', 'rare', 'yes'],
  );
  // Forms were filled in from either.
  expect(versions()).toHaveLength(4);

  // The tablet goes on from its own version, before it knows of the merged one.
  save(tablet, 5, [rare], late.id, 'زيارة');
  // Measured against `late`, the tablet has removed `pregnant` but never knew `medicines`: so the
  // first goes, and the desk's addition stays.
  expect(current().item.map(({ linkId }: typeof ALLERGY) => linkId)).toEqual(['smoking', 'medicines']);
});

it.each([
  ['later', 10, 'حساسية الأدوية', 'حساسية'],
  ['earlier', 30, 'حساسية', 'حساسية الأدوية'],
])('keeps the last wording where both have changed one, and says so to whoever sends the %s', (_, ago, kept, lost) => {
  save(desk, 20, [SMOKING, { ...ALLERGY, text: 'حساسية' }], opened);
  const { told } = save(tablet, ago, [SMOKING, { ...ALLERGY, text: 'حساسية الأدوية' }], opened);
  // The tablet arrives last in both cases, so it is told even where its own wording was kept.
  expect(told).toMatchObject([{ code: 'replaced', message: expect.stringContaining(`«${kept}» بدلًا من «${lost}»`) }]);
  expect(current().item[1].text).toBe(kept);
});

it('takes a template as it is sent when nobody has changed it meanwhile, or nobody knows from what it was made', () => {
  const { id } = save(desk, 20, [ALLERGY], opened);
  save(tablet, 10, [SMOKING], id);
  expect(current().item).toEqual([SMOKING]);
  // Without `from` there is no common version to compare with, so these questions replace the
  // others.
  save(desk, 5, [ALLERGY]);
  expect(current().item).toEqual([ALLERGY]);
  // These are `opened` and the three saves: no merged version was added.
  expect(versions()).toHaveLength(4);
});
