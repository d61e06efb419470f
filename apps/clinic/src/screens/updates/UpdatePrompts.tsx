import { RecommendedUpdatePrompt } from './RecommendedUpdatePrompt';
import { UpdateRequiredScreen } from './UpdateRequiredScreen';

/** Tells the user of an update that was found, as urgently as its level demands. */
export default function UpdatePrompts() {
  return (
    <>
      <RecommendedUpdatePrompt />
      <UpdateRequiredScreen />
    </>
  );
}
