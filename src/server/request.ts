/*
 * Sends HTTP calls and turns each outcome into a parsed reply or an error whose kind callers can
 * act on. A call first collects its headers and token, then waits for the response, then reads the
 * body, and its deadline is checked again after each wait. That work races against a promise which
 * a time-out or the caller's signal rejects. A trade may outlive its time-out: the caller then
 * gets an error whose late property holds the call that is still running. Install id, build
 * headers, token reader and session handler are shared by all requests of one transport.
 */
import { abortError, isAbort } from '../lib/abort';
import { fieldsOf, isRecord, parseJson } from '../lib/record';
import { within } from '../lib/within';
import { ApiError } from './apiError';
import { followCall } from './connection';
import { CONNECTION_LOST_TEXT, retryDelay, describe as userText } from './failures';
import { API_BASE } from './releaseProfile';
import { noteHttpDate } from './serverClock';
import { type TradeTraceFields, tradeTrace, tradeTraceError } from './tradeTrace';

export const INSTALL_ID_HEADER = 'X-Murn-Install-Id';

const NO_CONTENT = 204;

const DEFAULT_TIMEOUT_MS = 20_000;
const MIN_TIMEOUT_MS = 1_000;
const MAX_TIMEOUT_MS = 55_000;
const LATE_STOP_MS = 60_000;
const INSTALL_ID_WAIT_MS = 1_500;

export type RequestOptions = {
  method?: string;
  body?: unknown;
  auth?: boolean;
  headers?: Record<string, string>;
  timeoutMs?: number;
  signal?: AbortSignal;
  /** The caller's last word before anything leaves the phone: throwing here sends nothing. */
  beforeDispatch?: () => void;
  trace?: TradeTraceFields;
  /** What is no JSON comes from somebody in between, such as a hotel's sign-in page. */
  needsJson?: boolean;
  /** Nothing in an answer is no answer either. */
  needsAnswer?: boolean;
  /** A trade whose answer is slow is neither dropped nor repeated: it is followed past its limit. */
  lateTradeReply?: boolean;
};

export type AccessTokenReader = () => Promise<string | null | undefined>;

type TransportSetup = {
  base: string;
  fetch: (url: string, init: RequestInit) => Promise<Response>;
  now: () => number;
  noteHttpDate: (headers: Headers, sentMs: number) => void;
};

export function createTransport({ base, fetch, now, noteHttpDate }: TransportSetup) {
  let buildHeaders: Record<string, string> = {};
  let installId: string | null = null;
  let installIdWait: Promise<void> | null = null;
  let readAccessToken: AccessTokenReader = async () => null;
  let onSessionRejected: (() => void) | null = null;

  function setInstallId(read: Promise<string | null>): void {
    // The id is stored whenever the read succeeds, even after the wait below has run out, so later
    // requests can still carry it.
    const known = read.then((id) => {
      if (typeof id === 'string' && id !== '') installId = id;
    });
    const wait = within(known, INSTALL_ID_WAIT_MS).then(() => {
      // A newer call may have put its own wait in place, and an older one ending must not clear
      // that.
      if (installIdWait === wait) installIdWait = null;
    });
    installIdWait = wait;
  }

  // The code is the reply's error field when that is a plain value, otherwise it is made from the
  // status: a 502 with an HTML body becomes HTTP_502.
  function replyError(response: Response, body: unknown, carriedToken: boolean): ApiError {
    const { status } = response;
    const stated = isRecord(body) ? body.error : null;
    // A gateway's own refusal names no code here, but a record.
    const code = (typeof stated === 'object' ? '' : String(stated ?? '')) || `HTTP_${status}`;
    // A 401 to a request that carried no token says nothing about the session.
    if (status === 401 && carriedToken) {
      try {
        onSessionRejected?.();
      } catch {
        // The caller still needs its own error.
      }
    }
    const message = userText(code, status, body);
    return new ApiError(status, code, message, body, retryDelay(response, body));
  }

  function request(path: string, options: RequestOptions = {}): Promise<unknown> {
    const { method = 'GET', body, auth = true, signal, lateTradeReply = false } = options;
    const asked = options.timeoutMs ?? DEFAULT_TIMEOUT_MS;
    // A caller asking for 90_000 gets 55_000, and one asking for 0 gets 1_000.
    const timeoutMs = Math.min(Math.max(asked, MIN_TIMEOUT_MS), MAX_TIMEOUT_MS);
    const startMs = now();
    const network = new AbortController();
    let phase: 'auth' | 'fetch' | 'body' = 'auth';
    let httpStatus: number | undefined;
    let stopError: Error | null = null;
    let answerLater: (() => void) | null = null;
    let lateTimer: ReturnType<typeof setTimeout> | undefined;

    let rejectStopped: (error: Error) => void;
    const stopped = new Promise<never>((_, reject) => {
      rejectStopped = reject;
    });

    function trace(stage: string, fields: TradeTraceFields = {}): void {
      if (options.trace) {
        tradeTrace(stage, startMs, { ...options.trace, method, phase, ...fields });
      }
    }

    // Only the first reason counts. The promise is rejected before the network is aborted, so the
    // race settles with this error and not with the failure that the abort causes in fetch.
    function stop(error: Error): void {
      if (stopError) return;
      stopError = error;
      rejectStopped(error);
      network.abort();
    }

    const cancel = () => stop(abortError());

    // In the auth phase nothing has been sent, so even a trade is simply stopped. Later, a
    // followed trade answers its caller once and runs on, and further calls do nothing until 60
    // seconds have passed since the start. With a time-out of 20_000 reached on the dot, 40_000
    // remain.
    function deadlineReached(): void {
      const lateLeftMs = startMs + LATE_STOP_MS - now();
      if (!lateTradeReply || phase === 'auth' || lateLeftMs <= 0) {
        stop(timedOut());
      } else if (answerLater) {
        answerLater();
        answerLater = null;
        // A device clock set back must not stretch the call.
        const waitMs = Math.min(lateLeftMs, LATE_STOP_MS - timeoutMs);
        lateTimer = setTimeout(() => stop(timedOut()), waitMs);
      }
    }

    // A timer can fire late, so the clock is compared here too. The signal is read directly
    // because a listener is not told of an abort that came before it was added.
    function check(): void {
      if (!stopError && signal?.aborted) cancel();
      if (!stopError && now() >= startMs + timeoutMs) deadlineReached();
      if (stopError) throw stopError;
    }

    async function run(): Promise<unknown> {
      check();
      if (installIdWait) {
        await installIdWait;
        check();
      }
      // Keyed by lower-case name, so a caller's accept replaces Accept instead of travelling
      // beside it. Later layers win: install id, content type and token are laid over what the
      // caller gave.
      const headers = new Map<string, [name: string, value: string]>();
      const lay = (more: Record<string, string>) => {
        for (const header of Object.entries(more)) headers.set(header[0].toLowerCase(), header);
      };
      lay({ Accept: 'application/json', ...buildHeaders });
      lay(options.headers ?? {});
      if (installId) lay({ [INSTALL_ID_HEADER]: installId });
      if (body !== undefined) lay({ 'Content-Type': 'application/json' });
      let token: string | null | undefined;
      if (auth) {
        token = await readAccessToken();
        check();
        if (token) lay({ Authorization: `Bearer ${token}` });
      }
      const sentBody = body === undefined ? undefined : JSON.stringify(body);
      check();
      // No await stands between this call and fetch, so no other task can change what the caller
      // has just verified.
      options.beforeDispatch?.();

      // From here on the server may have acted on the request, which is why a late trade is
      // followed and not dropped.
      phase = 'fetch';
      trace('api.dispatch');
      const sentMs = now();
      const response = await overNetwork(
        fetch(base + path, {
          method,
          headers: Object.fromEntries(headers.values()),
          body: sentBody,
          signal: network.signal,
        }),
      );
      // Noted before the check, so a reply that came too late still gives a clock sample.
      noteHttpDate(response.headers, sentMs);
      check();
      httpStatus = response.status;
      phase = 'body';
      trace('api.reply', { httpStatus });

      const text = await overNetwork(response.text());
      check();
      const json = text === '' ? null : parseJson(text);
      const reply = json === undefined ? { raw: text } : json;
      check();
      // The status is judged before the shape: an HTML page with a 502 becomes an ApiError, while
      // the same page with a 200 counts as a lost connection if the caller needs JSON.
      if (httpStatus < 200 || httpStatus > 299) {
        throw replyError(response, reply, Boolean(token));
      }
      // Android hands over an answer that broke off midway as if it were whole.
      const isMissing = text === '' && httpStatus !== NO_CONTENT;
      if ((json === undefined && options.needsJson) || (isMissing && options.needsAnswer)) {
        throw connectionLost();
      }
      if (options.trace) trace('api.complete', { httpStatus, ...tradeFacts(reply, options.trace) });
      return reply;
    }

    trace('api.start', { timeoutMs });
    signal?.addEventListener('abort', cancel);
    const deadline = setTimeout(deadlineReached, timeoutMs);
    const running = Promise.race([run(), stopped]);

    function release(): void {
      clearTimeout(deadline);
      clearTimeout(lateTimer);
      signal?.removeEventListener('abort', cancel);
    }
    // For a followed trade this happens only once the late outcome is in, so until then the
    // caller's signal can still cancel it.
    running.then(release, release);

    return new Promise((resolve, reject) => {
      function fail(error: unknown): void {
        const fields = tradeTraceError(error);
        const status = httpStatus ?? fields.httpStatus;
        trace(failureStage(error), { ...fields, httpStatus: status });
        reject(error);
      }
      // The caller is rejected now but receives the running promise, through which the real
      // outcome can still be awaited.
      answerLater = () => {
        const error = timedOut();
        error.late = running;
        fail(error);
      };
      running.then(resolve, (error: unknown) => {
        // Once answerLater has been used up the caller already has its error, so a later failure
        // is only traced.
        if (answerLater || !lateTradeReply) fail(error);
        else trace('api.late_error', { ...tradeTraceError(error), httpStatus });
      });
    });
  }

  return {
    request,
    setInstallId,
    setAppBuildHeaders(headers: Record<string, string>): void {
      buildHeaders = { ...headers };
    },
    setAccessTokenReader(read: AccessTokenReader): void {
      readAccessToken = read;
    },
    /** Gives what removes this handler, and no later one. */
    setSessionRejectedHandler(handler: (() => void) | null): () => void {
      onSessionRejected = handler;
      return () => {
        if (onSessionRejected === handler) onSessionRejected = null;
      };
    },
  };
}

function timedOut(): ApiError {
  return new ApiError(
    0,
    'REQUEST_TIMEOUT',
    'Request timed out. Check its status before trying again.',
  );
}

/** Platforms word a lost connection differently; money recovery knows it as a TypeError. */
const connectionLost = (cause?: unknown) => new TypeError(CONNECTION_LOST_TEXT, { cause });

/**
 * Failures of fetch and of reading the body become the same TypeError, with the original kept as
 * cause. An ApiError is raised outside these two steps and so keeps its own form.
 */
async function overNetwork<T>(step: Promise<T>): Promise<T> {
  try {
    return await step;
  } catch (cause) {
    throw connectionLost(cause);
  }
}

function failureStage(error: unknown): string {
  if (isRecord(error) && error.code === 'REQUEST_TIMEOUT') return 'api.timeout';
  return isAbort(error) ? 'api.canceled' : 'api.error';
}

/**
 * A reply may hold the order under its order field or be the order itself. Ids that it leaves out
 * are filled from what the caller already knew.
 */
function tradeFacts(reply: unknown, known: TradeTraceFields): TradeTraceFields {
  const body = fieldsOf(reply);
  const named = isRecord(body.order) ? body.order : undefined;
  const order = named ?? body;
  return {
    orderId: order.orderId ?? known.orderId,
    quoteId: body.quoteId ?? known.quoteId,
    state: order.state,
    terminal: named?.terminal,
    reasonCode: named?.stateReason,
    submissionAccepted: order.submissionAccepted,
  };
}

export const {
  request,
  setInstallId,
  setAppBuildHeaders,
  setAccessTokenReader,
  setSessionRejectedHandler,
} = createTransport({
  base: API_BASE,
  fetch: (url, init) => followCall(fetch(url, init)),
  now: () => Date.now(),
  noteHttpDate,
});
