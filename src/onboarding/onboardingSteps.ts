export type Step =
  'intro1' | 'intro2' | 'auth' | 'account' | 'email' | 'otp' | 'username' | 'referral' | 'avatar';

export const isIntro = (step: Step): boolean => step === 'intro1' || step === 'intro2';

/** Steps on the card that covers the scene. */
export const isCardStep = (step: Step): boolean => !isIntro(step) && step !== 'auth';

/** Steps that lead nowhere once nobody is signed in. */
export const needsAccount = (step: Step): boolean =>
  step === 'account' || step === 'username' || step === 'referral' || step === 'avatar';
