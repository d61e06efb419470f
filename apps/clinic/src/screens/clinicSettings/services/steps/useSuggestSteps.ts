/*
 * Connects the steps form to the shared suggestion logic: `ask` sends the current steps to the
 * server, and `add` appends the answer to the form. It must be used inside the form, whose state
 * it reads and changes.
 */
import { useForm } from 'react-final-form';
import { trpc } from '#/library/api/trpc';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useOrganization } from '#/library/user/organizationContext';
import type { StepsFormValues } from '#/records/services/steps/treatmentStep';
import { useSuggestions } from '#/screens/clinicSettings/useSuggestions';
import { createId } from '#/utils/createId';

type Service = { serviceName: string; categoryName: string | null | undefined };

/** Requests the usual steps of such a service from the server, and adds them to the form. */
export const useSuggestSteps = ({ serviceName, categoryName }: Service) => {
  const { organizationId } = useOrganization();
  const { locale } = useLocale();
  const form = useForm<StepsFormValues>();
  // A function, so that `ask` and `add` each read the steps of their own moment: some may be
  // added, edited or removed during the request.
  const readSteps = () => form.getState().values.steps;
  return useSuggestions({
    things: 'خطوات',
    ask: () =>
      trpc.ai.suggestTreatmentSteps.mutate({
        organizationId,
        treatmentName: serviceName,
        treatmentCategory: categoryName ?? undefined,
        existingSteps: readSteps().map(({ name, description, default_duration_minutes }) => ({
          name,
          description,
          default_duration_minutes,
        })),
        locale,
      }),
    add: (suggestions) => {
      const steps = readSteps();
      // Replaces the suggestion's own order: with two steps in the form, the first one added gets
      // 2 and the next 3.
      const added = suggestions.map((step, index) => ({ ...step, id: createId(), sort_order: steps.length + index }));
      form.change('steps', [...steps, ...added]);
    },
  });
};
