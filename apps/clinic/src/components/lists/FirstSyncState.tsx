import type { ComponentProps } from 'react';
import { NonIdealState, waitingIcon } from '../NonIdealState';

type Props = Pick<ComponentProps<typeof NonIdealState>, 'variant' | 'action' | 'testID'> & {
  /** What may still be on its way, as "المرضى". */
  name: string;
};

/** Stands where nothing is, until the device has the whole clinic: nobody knows yet that there is nothing. */
export const FirstSyncState = ({ name, ...props }: Props) => (
  <NonIdealState
    icon={waitingIcon}
    title={`نُحضّر بيانات ${name}`}
    subtitle={`نُزامن بيانات ${name} من السحابة للمرة الأولى. لحظة من فضلك...`}
    {...props}
  />
);
