export { Transactions as default } from '../../../../screens/transactions/Transactions';

export const unstable_settings = { anchor: 'index' };
