import type { ReactNode, Ref } from 'react';
import type { PickedAddress } from '../pickFile/PickFile';

export type CameraPermissionState = {
  granted: boolean;
  /** Whether the system may still ask. */
  canAskAgain: boolean;
  status: 'granted' | 'denied' | 'undetermined';
};

export type CameraDevice = { deviceId: string; label: string };

export type Camera = {
  /** Whether the application may use cameras at all: browsers give none to pages over plain HTTP. */
  isSupported: boolean;
  isPresent: () => Promise<boolean>;
  /** Facing away from the screen. */
  hasBackCamera: () => Promise<boolean>;
  readPermission: () => Promise<CameraPermissionState>;
  askForPermission: () => Promise<CameraPermissionState>;
  /** Where the owner can allow what was refused; absent where no application may open it. */
  openSettings?: () => Promise<void>;
  /** The cameras to choose from; absent where the system knows best. */
  list?: () => Promise<CameraDevice[]>;
  /**
   * Calls back when there are other cameras or another permission, until the returned function is called. Absent where
   * that happens only while the user is elsewhere.
   */
  subscribe?: (onChange: () => void) => () => void;
};

export type CodeKind = 'qr' | 'pdf417';

export type CodeViewProps = {
  kind: CodeKind;
  /**
   * Called for each code that comes into view, many times while it stays there. What a PDF417 code holds is often no
   * text: it is given with one character for each byte.
   */
  onRead: (content: string) => void;
  onFail: () => void;
  /** One of `camera.list`; else the one that faces away from the screen. */
  deviceId?: string;
  /** Like a mirror, as people expect when they look into the camera. Only in browsers. */
  isMirrored?: boolean;
  /** Called with the camera whose picture is shown, where there is a choice. */
  onStart?: (deviceId: string) => void;
};

export type CodePicker = {
  /**
   * Lets the user choose a picture, and reads its codes as `CodeView` does. Resolves with null when none was chosen.
   */
  pickCodes: (kind: CodeKind) => Promise<string[] | null>;
  /** Must be rendered while codes are picked. It is invisible. */
  view: ReactNode;
};

/**
 * Opens the camera application of the system. Resolves with null when no photo was taken, and rejects where there is no
 * such application or it may not be used.
 */
export type TakeSystemPhoto = () => Promise<PickedAddress | null>;

/**
 * The photo for which the system's camera was opened before the application ended: a phone that is short of memory ends
 * it meanwhile.
 */
export type TakeLostPhoto = () => Promise<PickedAddress | null>;

export type PhotoViewHandle = { takePhoto: () => Promise<PickedAddress> };

export type PhotoViewProps = {
  ref: Ref<PhotoViewHandle>;
  /** Called when photos can be taken. */
  onReady: () => void;
  onFail: () => void;
};
