import { clinicEnabledCurrencies } from '@quorvelane/domain/enabledCurrencies';
import type { Enum } from '@quorvelane/domain/enums';
import type { CatalogueService } from './serviceCatalogue';
import { SUGGESTED_PRICES } from './suggestedPrices';

type Known = {
  /** Undefined until the rows are read, as `preferencesRows`. */
  organizationRows: readonly { country: string | null }[] | undefined;
  preferencesRows: readonly { enabled_currencies: string | null }[] | undefined;
  /** Whether the clinic's rows took too long to arrive. */
  waitedOut: boolean;
};

type Basis = { ready: false } | { ready: true; country: string | null; enabledCurrencies: readonly Enum<'Currency'>[] };

/** What the suggested prices depend on, once it is known or nobody should wait any longer. */
export const suggestionBasis = ({ organizationRows, preferencesRows, waitedOut }: Known): Basis => {
  const organization = organizationRows?.[0];
  const preferences = preferencesRows?.[0];
  if (!waitedOut && !(organization && preferences)) return { ready: false };
  const country = organization ? (organization.country ?? 'SY') : null;
  return {
    ready: true,
    country,
    enabledCurrencies: clinicEnabledCurrencies(organization && preferences?.enabled_currencies, country),
  };
};

/** The suggested price of a service; null if the clinic doesn't use its currency. */
export const suggestionFor = (
  { key }: Pick<CatalogueService, 'key'>,
  country: string | null,
  enabledCurrencies: readonly string[],
) => {
  const price = country ? SUGGESTED_PRICES[country]?.[key] : undefined;
  return price && enabledCurrencies.includes(price.currency) ? price : null;
};
