import { setTimeout } from 'node:timers/promises';
import { MAX_TEXT_LENGTH } from '@quorvelane/domain/tables';
import { z } from 'zod';
import { type StepSuggestion, suggestSteps } from '../suggestions/suggestSteps.ts';
import { member, router } from './base.ts';

/** A language model takes at least that long: screens must show that they wait. */
const THINKING_MS = 1000;
const MOST_STEPS = 100;

const text = z.string().max(MAX_TEXT_LENGTH);

export const aiRouter = router({
  suggestTreatmentSteps: member('treatment_types.edit')
    .input(
      z.object({
        treatmentName: text,
        treatmentCategory: text.optional(),
        existingSteps: z
          .array(
            z.object({
              name: text,
              description: text.nullable(),
              default_duration_minutes: z.number().int().nullable(),
            }),
          )
          .max(MOST_STEPS),
        locale: z.string().max(35),
      }),
    )
    .mutation(async ({ input }): Promise<{ suggestions: StepSuggestion[] }> => {
      await setTimeout(THINKING_MS);
      const existing = input.existingSteps.map(({ name }) => name);
      return { suggestions: suggestSteps(input.treatmentName, existing) };
    }),
});
