export { AccountStack as default } from '#/screens/transactions/accounts/AccountStack';
