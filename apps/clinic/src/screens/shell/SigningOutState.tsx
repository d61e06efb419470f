import { NonIdealState, waitingIcon } from '#/components/NonIdealState';
import { ShellBackdrop } from './ShellBackdrop';

/** No screen may ask for data while the device is being wiped, and nobody may sign in. */
export const SigningOutState = () => (
  <ShellBackdrop>
    <NonIdealState icon={waitingIcon} title="جارٍ تسجيل الخروج" />
  </ShellBackdrop>
);
