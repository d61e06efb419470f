import { RecommendedUpdatePrompt } from './RecommendedUpdatePrompt';
import { UpdateRequiredScreen } from './UpdateRequiredScreen';

/** Brings an update that a check has found to whoever works here, as urgently as it is. */
export default function UpdatePrompts() {
  return (
    <>
      <RecommendedUpdatePrompt />
      <UpdateRequiredScreen />
    </>
  );
}
