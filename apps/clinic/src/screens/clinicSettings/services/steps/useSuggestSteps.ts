import { useMutation } from '@tanstack/react-query';
import { useForm } from 'react-final-form';
import { showToast } from '../../../../components/toast';
import { isUnanswered } from '../../../../library/api/isUnanswered';
import { trpc } from '../../../../library/api/trpc';
import { useLocale } from '../../../../library/locale/LocaleProvider';
import { useOrganization } from '../../../../library/user/organizationContext';
import type { StepsFormValues, TreatmentStep } from '../../../../records/services/steps/treatmentStep';
import { createId } from '../../../../utils/createId';

type Service = { serviceName: string; categoryName: string | null | undefined };

export const NEEDS_NETWORK = 'يلزم الاتصال بالإنترنت لاقتراح الخطوات.';

/** Asks the server for steps that such a service usually takes, and adds them to the form. */
export const useSuggestSteps = ({ serviceName, categoryName }: Service) => {
  const { organizationId } = useOrganization();
  const { locale } = useLocale();
  const form = useForm<StepsFormValues>();
  const { mutate, isPending } = useMutation({
    mutationFn: (steps: readonly TreatmentStep[]) =>
      trpc.ai.suggestTreatmentSteps.mutate({
        organizationId,
        treatmentName: serviceName,
        treatmentCategory: categoryName ?? undefined,
        existingSteps: steps.map(({ name, description, default_duration_minutes }) => ({
          name,
          description,
          default_duration_minutes,
        })),
        locale,
      }),
    retry: false,
    // Without a connection it fails at once, and doesn't wait for one.
    networkMode: 'always',
    onError: (error) => {
      if (isUnanswered(error)) showToast({ id: 'no-suggestions', text: NEEDS_NETWORK, tone: 'error' });
    },
  });
  const suggest = () =>
    mutate(form.getState().values.steps, {
      onSuccess: ({ suggestions }, { length }) => {
        if (suggestions.length === 0) {
          showToast({ id: 'no-more-steps', text: 'لا خطوات أخرى لاقتراحها', tone: 'warning' });
          return;
        }
        // Steps may have been added or moved while these were on their way.
        form.change('steps', [
          ...form.getState().values.steps,
          ...suggestions.map((step) => ({ ...step, id: createId(), sort_order: length + step.sort_order })),
        ]);
      },
    });
  return { suggest, isSuggesting: isPending };
};
