import { lazyPart } from '#/components/lazyPart';

// The router asks for every layout at its start, but most visits begin elsewhere.
const TransactionsMemberLayout = lazyPart(async () => ({
  default: (await import('#/screens/transactions/members/TransactionsMemberLayout')).TransactionsMemberLayout,
}));

export default () => <TransactionsMemberLayout />;
