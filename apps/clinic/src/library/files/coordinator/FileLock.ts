/** Keeps the upload and the download of one file from running at the same time. */
export class FileLock {
  private readonly held = new Set<string>();

  get size() {
    return this.held.size;
  }

  isLocked(fileId: string) {
    return this.held.has(fileId);
  }

  /** Null when the file is held. A second call of the same release does not free what another has acquired since. */
  tryAcquire(fileId: string): (() => void) | null {
    if (this.held.has(fileId)) return null;
    this.held.add(fileId);
    let isReleased = false;
    return () => {
      if (isReleased) return;
      isReleased = true;
      this.held.delete(fileId);
    };
  }
}
