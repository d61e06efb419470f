const WAIT_MS = 30_000;

/** Passes the tokens of a screen's captcha to the requests that need one. Each token is valid once. */
export class CaptchaTokens {
  private waiters: ((token: string) => void)[] = [];
  private stored: string | undefined;
  private resetWidget: (() => void) | undefined;

  constructor(private readonly timeoutMs = WAIT_MS) {}

  attach = (resetWidget: () => void) => {
    this.resetWidget = resetWidget;
  };

  offer = (token: string) => {
    const waiter = this.waiters.shift();
    if (!waiter) {
      this.stored = token;
      return;
    }
    waiter(token);
    this.resetWidget?.();
  };

  take = (): Promise<string | undefined> => {
    const { stored } = this;
    if (stored !== undefined) {
      this.stored = undefined;
      this.resetWidget?.();
      return Promise.resolve(stored);
    }
    return new Promise((resolve) => {
      const waiter = (token: string) => {
        clearTimeout(timer);
        resolve(token);
      };
      const timer = setTimeout(() => {
        this.waiters = this.waiters.filter((other) => other !== waiter);
        resolve(undefined);
      }, this.timeoutMs);
      this.waiters.push(waiter);
    });
  };
}
