export type CameraPermissionState = {
  granted: boolean;
  /** Whether the system may still ask. */
  canAskAgain: boolean;
  status: 'granted' | 'denied' | 'undetermined';
};

export type Camera = {
  isPresent: () => Promise<boolean>;
  /** Facing away from the screen. */
  hasBackCamera: () => Promise<boolean>;
  readPermission: () => Promise<CameraPermissionState>;
  askForPermission: () => Promise<CameraPermissionState>;
  /** Where the owner can allow what was refused; absent where no application may open it. */
  openSettings?: () => Promise<void>;
};

export type QrViewProps = {
  /** Called for each code that comes into view, many times while it stays there. */
  onRead: (text: string) => void;
  isPaused: boolean;
};
