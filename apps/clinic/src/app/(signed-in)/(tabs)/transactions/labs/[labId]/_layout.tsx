import { lazyPage } from '#/components/boundaries/lazyPage';

// Loaded lazily: the router imports every layout at its start, but most visits begin elsewhere.
const TransactionsLabLayout = lazyPage(async () => ({
  default: (await import('#/screens/transactions/labs/TransactionsLabLayout')).TransactionsLabLayout,
}));

export default () => <TransactionsLabLayout />;
