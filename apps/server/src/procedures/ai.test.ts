import { afterAll, beforeAll, expect, it } from 'vitest';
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
    expect(suggestions.map(({ sort_order }) => sort_order)).toEqual(suggestions.map((_, index) => index));
    return suggestions.map(({ name }) => name);
  };
  const { rana, omar } = members;
  const [canal, crown, implant, denture, unknown, rest] = await Promise.all([
    suggest(rana, 'سحب العصب'),
    suggest(rana, 'تاج خزف على زرعة'),
    suggest(rana, 'زرعة مع تاجها'),
    suggest(rana, 'طقم كامل أكريل'),
    suggest(rana, 'حشوة لسن لبني'),
    suggest(rana, 'Zirconia crown', ['تجربه التاج']),
  ]);
  expect(canal).toContain('حشو الأقنية');
  expect(crown).toEqual(['تحضير السن وأخذ الطبعة', 'تجربة التاج', 'تثبيت التاج']);
  expect(implant).toContain('زرع الجذر');
  expect(denture).toContain('تسليم الطقم');
  expect(unknown).toHaveLength(3);
  expect(rest).toEqual(['تحضير السن وأخذ الطبعة', 'تثبيت التاج']);

  await expect(suggest(omar, 'تاج')).rejects.toMatchObject({ data: { code: 'FORBIDDEN' } });
  const refused = { data: { code: 'BAD_REQUEST' } };
  await expect(suggest(rana, 'ت'.repeat(10_001))).rejects.toMatchObject(refused);
  await expect(suggest(rana, 'تاج', Array(101).fill('خطوة'))).rejects.toMatchObject(refused);
});
