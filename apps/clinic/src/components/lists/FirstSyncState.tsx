import type { ComponentProps } from 'react';
import { NonIdealState, waitingIcon } from '../NonIdealState';

type Props = Pick<ComponentProps<typeof NonIdealState>, 'variant' | 'action' | 'testID'> & {
  /** What is being synced: "المرضى". */
  name: string;
};

/** Shown instead of an empty state until the first sync is complete: only then is it known that there is nothing. */
export const FirstSyncState = ({ name, ...props }: Props) => (
  <NonIdealState
    icon={waitingIcon}
    title={`نُحضّر بيانات ${name}`}
    subtitle={`نُزامن بيانات ${name} من السحابة للمرة الأولى. لحظة من فضلك...`}
    {...props}
  />
);
