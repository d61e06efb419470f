import type { FormApi } from 'final-form';
import { fillIn, isEntered } from '#/components/forms/fieldKit/fillIn';
import { isBlank } from '#/components/forms/validators';
import type { AmountValue } from '#/utils/evaluateExpression';

type Money = { id?: string; amount?: AmountValue; currency?: string | null };

/**
 * Sets the form's currency to that of the chosen treatment, unless an amount or a currency is entered already:
 * otherwise 7,000 pounds would become 7,000 dollars.
 */
export const followTreatment = (form: FormApi<Money>, currency: string | null | undefined): void => {
  const { id, amount } = form.getState().values;
  if (!currency || id || !isBlank(amount) || isEntered(form, 'currency')) return;
  fillIn(form, { currency });
};
