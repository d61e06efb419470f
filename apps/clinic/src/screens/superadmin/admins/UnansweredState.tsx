import CloudOff from 'lucide-react-native/icons/cloud-off';
import { errorMessage } from '../../../components/forms/errorMessage';
import { NonIdealState, stateIcon } from '../../../components/NonIdealState';

const away = stateIcon(CloudOff);

type Props = { title: string; error: unknown; onRetry: () => void };

/** Stands where the server was asked in vain: an empty list would say that there is nobody. */
export const UnansweredState = ({ title, error, onRetry }: Props) => (
  <NonIdealState
    variant="compact"
    icon={away}
    title={title}
    subtitle={errorMessage(error, 'حدث خطأ غير متوقع.')}
    action={{ label: 'إعادة المحاولة', onPress: onRetry }}
  />
);
