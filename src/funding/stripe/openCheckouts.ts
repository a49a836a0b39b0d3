import { stripeDepositApi } from '../../server/endpoints/funding';

const unanswered = new Set<Promise<unknown>>();

/** The card-deposit calls, with an eye on checkouts that are still on their way. */
export const watchedStripeApi: typeof stripeDepositApi = {
  ...stripeDepositApi,
  checkout(userId, sessionId) {
    const answer = stripeDepositApi.checkout(userId, sessionId);
    unanswered.add(answer);
    const forget = () => unanswered.delete(answer);
    answer.then(forget, forget);
    return answer;
  },
};

/**
 * Someone may close a payment and begin another before the server has heard of the first: only once
 * every checkout is answered can it tell whether one is open.
 */
export const checkoutsAnswered = (): Promise<unknown> => Promise.allSettled(unanswered);
