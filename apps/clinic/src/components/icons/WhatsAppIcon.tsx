import { Path } from 'react-native-svg';
import type { IconProps } from '../Icon';
import { LineDrawing } from './LineDrawing';

/** A handset in a speech bubble. */
export const WhatsAppIcon = (props: IconProps) => (
  <LineDrawing {...props}>
    <Path d="M3.2 20.8 4.6 16a9 9 0 1 1 3.5 3.4Z" />
    <Path
      strokeWidth={1.6}
      d="M9.3 8.2c-.9.6-1.1 1.6-.7 2.7a8 8 0 0 0 4.5 4.5c1.1.4 2.1.2 2.7-.7l.2-.9-2-1.1-1 .9a5 5 0 0 1-2.6-2.6l.9-1-1.1-2Z"
    />
  </LineDrawing>
);
