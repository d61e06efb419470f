import { accountCommand, accountNamed } from './accountCommand.ts';
import { platformGrantsOf } from './platformGrants.ts';
import { removeSecondFactors } from './removeSecondFactors.ts';

const usage = `Takes out the second factors of an account whose owner has lost them, and can't sign in any more.

  npm run remove-second-factors -- ADDRESS

In place of the address, it may be the account's number, as +963944123456. Be sure who asks: the password, or a code that
comes by mail, then opens the account. The server may be running. DATA_DIR names its folder, if that isn't "data".`;

accountCommand(usage, (store, name) => {
  const count = removeSecondFactors(store, name);
  console.log(`${name} signs in without a second factor now, anew on each device; ${count} was taken out.`);
  console.log('The account is told so in its mail. A new one is set up in the profile.');
  if (platformGrantsOf(store).isOperator(accountNamed(store, name))) {
    console.log(
      "Until then, its password alone opens the operators' console: whoever knows it can set up the new one.",
    );
  }
});
