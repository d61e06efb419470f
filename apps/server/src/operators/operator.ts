/*
 * Hands `accountCommand` the usage text and the work to do, then prints what `makeOwner` reports.
 */
import { accountCommand } from './accountCommand.ts';
import { makeOwner } from './makeOwner.ts';

const usage = `Makes an account an owner of the platform: it opens the operators' console, and decides who else does.

  npm run operator -- ADDRESS

The account must be there already; the server may be running. DATA_DIR names its folder, if that isn't "data".`;

accountCommand(usage, (store, name) => {
  const { hasFactor } = makeOwner(store, name);
  console.log(`${name} owns the platform now. The console stands in the settings of the application.`);
  // The role is already stored at this point, so adding the factor later needs no second run.
  if (!hasFactor) console.log('It opens once the account has a second factor, which its settings offer.');
});
