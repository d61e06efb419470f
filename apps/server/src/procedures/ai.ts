/*
 * Suggests steps for a treatment and questions for a form, to members of a clinic. Both procedures
 * bound the size of their input, wait a fixed time, and hand over what the clinic already has
 * along with the request, so that it is not suggested again. Neither stores anything.
 */
import { setTimeout } from 'node:timers/promises';
import { MAX_TEXT_LENGTH } from '@quorvelane/domain/tables';
import { z } from 'zod';
import { formTemplateResource } from '../rights/writeRights/patientRules.ts';
import { type QuestionSuggestion, suggestQuestions } from '../suggestions/suggestQuestions.ts';
import { type StepSuggestion, suggestSteps } from '../suggestions/suggestSteps.ts';
import { ApiError } from './ApiError.ts';
import { member, router } from './base.ts';

/** Stands in for the time that a language model takes: screens must show that they wait. */
const THINKING_MS = 1000;
/**
 * The limits are inclusive: a list of 100 steps passes, and one of 101 is refused as bad input
 * before the handler runs.
 */
const MOST_STEPS = 100;
const MOST_QUESTIONS = 1000;
const MOST_LETTERS_OF_TYPE = 100;

const text = z.string().max(MAX_TEXT_LENGTH);
const locale = z.string().max(35);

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
        locale,
      }),
    )
    .mutation(async ({ input }): Promise<{ suggestions: StepSuggestion[] }> => {
      await setTimeout(THINKING_MS);
      const existing = input.existingSteps.map(({ name }) => name);
      return { suggestions: suggestSteps(input.treatmentName, existing) };
    }),

  suggestFormFields: member()
    .input(
      z.object({
        templateName: text,
        formType: z.enum(['patient', 'treatment']),
        existingFields: z.array(z.object({ text, type: z.string().max(MOST_LETTERS_OF_TYPE) })).max(MOST_QUESTIONS),
        locale,
      }),
    )
    .mutation(async ({ ctx, input }): Promise<{ suggestions: QuestionSuggestion[] }> => {
      const resource = formTemplateResource(input.formType);
      // The right needed depends on the form type in the input, so it is checked here and not
      // named in member(). Either right is enough: for treatment forms, treatment_forms.edit will
      // do without treatment_forms.add. The check comes before the wait, so a refusal is not
      // delayed.
      if (!ctx.member.may(`${resource}.add`) && !ctx.member.may(`${resource}.edit`)) throw new ApiError('FORBIDDEN');
      await setTimeout(THINKING_MS);
      return {
        suggestions: suggestQuestions(
          input.formType,
          input.existingFields.map(({ text }) => text),
        ),
      };
    }),
});
