/*
 * Maps the current onboarding step to a body and an optional footer of buttons, and puts both into
 * StepCard. The step components get the state they draw from, while the footer buttons call the
 * actions of the sign-in or profile state directly. It holds no state of its own, so what it shows
 * follows from the onboarding object alone.
 */
import type { ReactNode } from 'react';
import { Cta } from '../ui/Cta';
import { AvatarStep } from './AvatarStep';
import type { Step } from './onboardingSteps';
import { ReferralStep, UsernameStep } from './ProfileSteps';
import { AccountStep, CodeStep, EmailStep } from './SignInSteps';
import { StepCard } from './StepCard';
import type { OnboardingState } from './useOnboarding';

type Props = { onboarding: OnboardingState };
/**
 * A step without a footer has no buttons below its body here.
 */
type Content = { body: ReactNode; footer?: ReactNode };

/**
 * Makes a press handler of an async action. The promise is not awaited, so a button shows progress
 * through its own props, such as loading or disabled.
 */
const run = (work: () => Promise<void>) => () => void work();

function contentOf(step: Step, onboarding: OnboardingState): Content {
  const { note, opening, signIn, profile } = onboarding;
  const { saving } = profile;
  switch (step) {
    case 'email':
      return {
        body: <EmailStep signIn={signIn} note={note} />,
        footer: (
          <Cta
            label="Send code"
            disabled={!signIn.canSendCode}
            loading={signIn.busy}
            onPress={run(signIn.doSendCode)}
          />
        ),
      };
    case 'otp':
      return { body: <CodeStep signIn={signIn} note={note} /> };
    case 'username':
      return {
        body: <UsernameStep profile={profile} note={note} />,
        footer: (
          <Cta
            label={saving ? 'Saving…' : 'Submit'}
            disabled={saving || !profile.canSaveHandle}
            onPress={run(profile.saveHandle)}
          />
        ),
      };
    // Both buttons are disabled during a save, so the step can't be skipped while the code is
    // being submitted.
    case 'referral':
      return {
        body: <ReferralStep profile={profile} note={note} />,
        footer: (
          <>
            <Cta ghost label="No I don’t" disabled={saving} onPress={profile.skipReferral} />
            <Cta
              label={saving ? 'Saving…' : 'Submit'}
              disabled={saving}
              onPress={run(profile.saveReferral)}
            />
          </>
        ),
      };
    case 'avatar':
      return {
        body: <AvatarStep profile={profile} note={note} />,
        footer: (
          <>
            <Cta ghost label="Skip for now" onPress={run(profile.skipFace)} />
            <Cta label="Continue" onPress={run(profile.finish)} />
          </>
        ),
      };
    // Steps not named above land here. While the account is opening there is no button; once
    // opening is false, Retry appears.
    default:
      return {
        body: <AccountStep opening={opening} note={note} />,
        footer: opening ? null : <Cta label="Retry" onPress={onboarding.retryAccount} />,
      };
  }
}

export function OnboardingCard({ onboarding }: Props) {
  const { step, leaveCard } = onboarding;
  // Body and footer come from one call, so they belong to the same step.
  const { body, footer } = contentOf(step, onboarding);
  return (
    <StepCard
      step={step}
      footer={footer}
      backLeaves={step === 'email' || step === 'otp'}
      onAway={leaveCard}
    >
      {body}
    </StepCard>
  );
}
