/** `number` counts from 1; `end` is the first byte that no longer belongs to the part. */
export type UploadPart = { number: number; url: string; start: number; end: number };

export type UploadOptions = {
  contentType: string;
  /** How many parts travel at the same time. */
  maxParallel: number;
  showNotification: boolean;
  /** From 0 to 1, of all requested parts together. */
  onProgress: (fraction: number) => void;
  /** The storage has this part: it need not be sent again. */
  onPartSent: (part: UploadPart) => void;
};

/** Sends a file of `device/files` to signed addresses. */
export type CloudUploader = {
  /** `status` is the answer that refused a part; absent when there was none. Rejects when the file can't be read. */
  startUpload(
    id: string,
    path: string,
    parts: readonly UploadPart[],
    options: UploadOptions,
  ): Promise<{ success: boolean; status?: number }>;
  /** Resolves when nothing more is sent. */
  cancelUpload(id: string): Promise<void>;
};

export type DownloadTask = {
  id: string;
  state: string;
  begin(listener: () => void): DownloadTask;
  progress(listener: (progress: { bytesDownloaded: number; bytesTotal: number }) => void): DownloadTask;
  done(listener: () => void): DownloadTask;
  error(listener: (failure: { error: string }) => void): DownloadTask;
  start(): void;
  stop(): Promise<void>;
};

/** Fetches a file to a place of `device/files`. On phones its tasks outlive the application. */
export type BackgroundDownloader = {
  createDownloadTask(task: {
    id: string;
    url: string;
    destination: string;
    headers?: Record<string, string>;
    metadata: Record<string, unknown>;
  }): DownloadTask;
  getExistingDownloadTasks(): Promise<DownloadTask[]>;
  completeHandler(id: string): void;
};

export type NotificationContent = {
  v: 1;
  kind: 'progress';
  title: string;
  text: string;
  value: number;
  max: number;
  indeterminate: boolean;
  shortCriticalText?: string;
  actions?: { title: string; deepLinkUrl: string }[];
};

/** A notification that stays as long as something runs. In browsers there is none. */
export type OngoingNotifications = {
  isSupported: boolean;
  /** Calls `draw` after a while, or at once when the device would not. Returns a function that cancels the call. */
  drawSoon(draw: () => void, delayMs: number): () => void;
  start(
    content: NotificationContent,
    options: { notificationId: string; channelId: string; requestPromotedOngoing: boolean },
  ): Promise<{ ok: boolean; reason?: string }>;
  update(notificationId: string, content: NotificationContent): Promise<{ ok: boolean; reason?: string }>;
  stop(notificationId: string): Promise<void>;
  isActive(notificationId: string): Promise<boolean>;
  createChannel(id: string, name: string): Promise<void>;
  readPermission(): Promise<{ granted: boolean; canAskAgain: boolean }>;
  requestPermission(): Promise<{ granted: boolean }>;
};
