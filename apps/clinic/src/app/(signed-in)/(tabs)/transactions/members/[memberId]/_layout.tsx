import { lazyPage } from '#/components/boundaries/lazyPage';

// Loaded lazily: the router imports every layout at its start, but most visits begin elsewhere.
const TransactionsMemberLayout = lazyPage(async () => ({
  default: (await import('#/screens/transactions/members/TransactionsMemberLayout')).TransactionsMemberLayout,
}));

export default () => <TransactionsMemberLayout />;
