/*
 * Tests the suggestions of treatment steps and of form questions against a test server that is
 * started once for the whole file. Each test makes its own clinic with an owner and an assistant,
 * and calls the API through a local helper that fills in the fixed parts of the input. Both go
 * through wording, duplicates, rights and size limits.
 */
import { permissionOf } from '@quorvelane/domain/permissions';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { applyChange } from '../sync/applyChange.ts';
import { startTestServer, type TestMember, type TestServer } from '../test/startTestServer.ts';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.stop());

it('suggests the usual steps of a service, to whoever may edit services', async () => {
  const { organizationId, members } = await server.makeClinic({ rana: ['owner'], omar: ['assistant'] });
  const suggest = async (
    { api }: TestMember,
    treatmentName: string,
    existing: readonly string[] = [],
  ): Promise<string[]> => {
    const existingSteps = existing.map((name) => ({ name, description: null, default_duration_minutes: 30 }));
    const input = { organizationId, treatmentName, existingSteps, locale: 'ar-SY' };
    const { suggestions } = await api.ai.suggestTreatmentSteps.mutate(input);
    // Checked on each successful call: three suggestions must carry 0, 1 and 2, in the order of
    // the list.
    expect(suggestions.map(({ sort_order }) => sort_order)).toEqual(suggestions.map((_, index) => index));
    return suggestions.map(({ name }) => name);
  };
  const { rana, omar } = members;
  // The server waits a second before each answer, so the six calls run together instead of adding
  // up to six seconds.
  const [canal, crown, implant, denture, unknown, rest] = await Promise.all([
    suggest(rana, 'سحب العصب'),
    suggest(rana, 'تاج خزف على زرعة'),
    suggest(rana, 'زرعة مع تاجها'),
    suggest(rana, 'طقم كامل أكريل'),
    suggest(rana, 'حشوة لسن لبني'),
    suggest(rana, 'Zirconia crown', ['تجربه التاج']),
  ]);
  expect(canal).toContain('حشو الأقنية');
  // This name mentions both a crown and an implant. The crown comes first in it and its steps are
  // expected; in the next name the implant comes first and wins.
  expect(crown).toEqual(['تحضير السن وأخذ الطبعة', 'تجربة التاج', 'تثبيت التاج']);
  expect(implant).toContain('زرع الجذر');
  expect(denture).toContain('تسليم الطقم');
  expect(unknown).toHaveLength(3);
  // The existing step ends its first word in ه instead of ة, yet it must count as the same step,
  // which leaves two of the three.
  expect(rest).toEqual(['تحضير السن وأخذ الطبعة', 'تثبيت التاج']);

  await expect(suggest(omar, 'تاج')).rejects.toMatchObject({ data: { code: 'FORBIDDEN' } });
  const refused = { data: { code: 'BAD_REQUEST' } };
  await expect(suggest(rana, 'ت'.repeat(10_001))).rejects.toMatchObject(refused);
  await expect(suggest(rana, 'تاج', Array(101).fill('خطوة'))).rejects.toMatchObject(refused);
});

it('suggests questions that such a form lacks, to whoever may add or edit one', async () => {
  const { organizationId, members } = await server.makeClinic({ rana: ['owner'], omar: ['assistant'] });
  const suggest = async (
    { api }: TestMember,
    formType: 'patient' | 'treatment',
    existing: readonly string[] = [],
    templateName = 'استمارة',
  ) => {
    const existingFields = existing.map((text) => ({ text, type: 'string' }));
    const input = { organizationId, templateName, formType, existingFields, locale: 'ar-SY' };
    return (await api.ai.suggestFormFields.mutate(input)).suggestions;
  };
  const { rana, omar } = members;
  const [health, diagnosis, rest] = await Promise.all([
    suggest(rana, 'patient'),
    suggest(rana, 'treatment'),
    suggest(rana, 'patient', ['هل لديك حسّاسيّة من دواء']),
  ]);
  const textsOf = (questions: typeof health) => questions.map(({ text }) => text);
  expect(textsOf(health)).toContain('هل لديك حساسية من دواء؟');
  expect(textsOf(diagnosis)).toContain('التشخيص');
  // The existing question has vowel signs and no question mark, and must still be recognised as
  // this one.
  expect(textsOf(rest)).not.toContain('هل لديك حساسية من دواء؟');
  // Pressed again and again, it comes to an end.
  const asked: string[] = [];
  // Each round sends everything suggested so far, so the loop ends only when nothing new comes
  // back. The set below then shows that no question came twice.
  for (let more = textsOf(health); more.length > 0; more = textsOf(await suggest(rana, 'patient', asked))) {
    asked.push(...more);
  }
  expect(new Set(asked).size).toBe(asked.length);

  const forbidden = { data: { code: 'FORBIDDEN' } };
  const row = { organization_id: organizationId, user_id: omar.userId, effect: 'allow' } as const;
  const right = { ...row, ...permissionOf('treatment_forms.edit') };
  // This grants one right, for treatment forms only: patient forms must stay closed to the
  // assistant, while treatment forms give the same list that the owner got.
  applyChange(server.services, null, { table: 'permission_overrides', id: 'edits', row: right });
  await expect(suggest(omar, 'patient')).rejects.toMatchObject(forbidden);
  expect(await suggest(omar, 'treatment')).toEqual(diagnosis);
  const refused = { data: { code: 'BAD_REQUEST' } };
  await expect(suggest(rana, 'patient', [], 'ت'.repeat(10_001))).rejects.toMatchObject(refused);
  // One question more than the 1000 that the input allows.
  await expect(suggest(rana, 'patient', Array(1001).fill('سؤال'))).rejects.toMatchObject(refused);
});
