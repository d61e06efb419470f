import { NonIdealState, waitingIcon } from '#/components/NonIdealState';
import { ShellBackdrop } from './ShellBackdrop';

/** Replaces all screens while the device is being wiped: no screen may read data then, and nobody may sign in. */
export const SigningOutState = () => (
  <ShellBackdrop>
    <NonIdealState icon={waitingIcon} title="جارٍ تسجيل الخروج" />
  </ShellBackdrop>
);
