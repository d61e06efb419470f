import { lazyPage } from '#/components/boundaries/lazyPage';
import { anchoredAt } from '#/screens/shell/anchoredAt';

// Loaded lazily: the router imports every layout at its start, but most visits begin elsewhere.
const Transactions = lazyPage(async () => ({
  default: (await import('#/screens/transactions/Transactions')).Transactions,
}));

export const unstable_settings = anchoredAt('index');

export default () => <Transactions />;
