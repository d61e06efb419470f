/*
 * Turns the catalogue into form rows and decides which rows count. A suggestion's amount and
 * currency replace the defaults set before it, while a null suggestion spreads nothing and leaves
 * them.
 */
import type { Enum } from '@quorvelane/domain/enums';
import type { OnboardingServiceRow } from '#/records/services/publicServices/onboardingServicesMemory';
import { SERVICE_CATALOGUE } from './serviceCatalogue';
import { suggestionFor } from './suggestions';

export type ServicesFormValues = { rows: OnboardingServiceRow[] };

/**
 * `currency` is what a row gets if there is no suggestion for it.
 */
type Given = { country: string | null; enabledCurrencies: readonly string[]; currency: Enum<'Currency'> };

/** The whole catalogue, with nothing chosen. */
export const catalogueRows = ({ country, enabledCurrencies, currency }: Given): OnboardingServiceRow[] =>
  SERVICE_CATALOGUE.flatMap(({ key: category, services }) =>
    services.map((service) => ({
      id: service.key,
      category,
      preset: true,
      name: service.name,
      selected: false,
      amount: null,
      currency,
      ...suggestionFor(service, country, enabledCurrencies),
      unit: service.unit,
    })),
  );

/**
 * A row that the user added counts only once it has a name that isn't blank.
 */
export const isNamed = ({ preset, name }: OnboardingServiceRow) => preset || name.trim() !== '';
export const isChosen = (row: OnboardingServiceRow) => row.selected && isNamed(row);
