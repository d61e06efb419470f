/*
 * Carries the application's HTTP requests out with Node's own fetch. A request is built around a
 * response object, and start puts Node's answer into it; until then the getters give placeholders
 * such as status -1. The body is then either read whole or pushed out as events by startStreaming.
 */
import type { Emit, ShareClass } from './expoCore.ts';
import type { Host, Members } from './host.ts';

type Init = { method: string; headers: [string, string][]; redirect: RequestRedirect };

class NativeResponse {
  answer?: Response;
  /**
   * Has to exist from construction: shareClass looks for this member and replaces it with one that
   * reaches the application's object.
   */
  emit: Emit = () => {};
  #reader?: ReadableStreamDefaultReader<Uint8Array>;
  get bodyUsed() {
    return false;
  }
  get _rawHeaders() {
    return [...(this.answer?.headers ?? [])];
  }
  get status() {
    return this.answer?.status ?? -1;
  }
  get statusText() {
    return this.answer?.statusText ?? '';
  }
  get url() {
    return this.answer?.url ?? '';
  }
  get redirected() {
    return this.answer?.redirected ?? false;
  }
  startStreaming() {
    // Taking a reader locks the body, so arrayBuffer and text reject from here on.
    this.#reader = this.answer?.body?.getReader();
    void this.#stream();
    return null;
  }
  async #stream() {
    try {
      for (;;) {
        const { value } = (await this.#reader?.read()) ?? {};
        // No value means the end, a cancelled reader or an answer without a body; each leads to
        // didComplete.
        if (!value) break;
        this.emit('didReceiveResponseData', value);
      }
      this.emit('didComplete');
    } catch (error) {
      this.emit('didFailWithError', (error as Error).message);
    }
  }
  cancelStreaming() {
    void this.#reader?.cancel();
  }
  async arrayBuffer() {
    return this.answer?.arrayBuffer();
  }
  async text() {
    return this.answer?.text();
  }
}

/** What stands behind `fetch`: Expo replaces the one of React Native. */
export const fetchModule = (host: Host, shareClass: ShareClass): Members => {
  class NativeRequest {
    readonly #response: NativeResponse;
    readonly #stop = new AbortController();
    constructor(response: NativeResponse) {
      this.#response = response;
    }
    async start(url: string, { method, headers, redirect }: Init, body: Uint8Array | null) {
      if (!host.hasNetwork) throw new Error('Unable to resolve host');
      const { signal } = this.#stop;
      this.#response.answer = await fetch(host.reach(url), {
        method,
        headers: new Headers([...headers]),
        redirect,
        body: body && Buffer.from(body),
        signal,
      });
    }
    cancel() {
      // Rejects a pending start, and also breaks off a body that is still being streamed, which
      // then ends in didFailWithError.
      this.#stop.abort();
    }
  }
  return { NativeResponse: shareClass(NativeResponse), NativeRequest: shareClass(NativeRequest) };
};
