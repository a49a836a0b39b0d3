/*
 * Draws the identity pages of a Stripe deposit: personal details, address, photo ID and a pending
 * check. The forms are built from tables of rows named after keys of kycForm; typed text goes to
 * flow.editKyc and comes back through state. Each page's button hands over to the flow, and fields
 * and buttons are disabled while it is busy.
 */
import type { TextInputProps } from 'react-native';
import { StripeField } from './StripeField';
import { StripeStepPage, type StripeStepProps } from './StripeStepPage';
import type { StripeKycForm } from './stripeIdentity';

const SENT_TO_STRIPE = 'Your information is sent directly to Stripe for verification.';

/**
 * The name ties a row to its form field; native text input props can be set per row and are passed
 * through.
 */
type Row = TextInputProps & { name: keyof StripeKycForm; label: string };

const NAMES: Row[] = [
  { name: 'firstName', label: 'Legal first name', autoCapitalize: 'words', maxLength: 100 },
  { name: 'lastName', label: 'Legal last name', autoCapitalize: 'words', maxLength: 100 },
];
/**
 * Kept apart because these two are all that a supplement asks for. The 11 characters fit nine
 * digits with two dashes; that entry is masked and kept out of autofill.
 */
const BIRTH_AND_NUMBER: Row[] = [
  { name: 'birthDate', label: 'Birth date', placeholder: 'YYYY-MM-DD', maxLength: 10 },
  {
    name: 'ssn',
    label: 'Social Security number',
    secureTextEntry: true,
    keyboardType: 'number-pad',
    autoComplete: 'off',
    importantForAutofill: 'no',
    maxLength: 11,
  },
];
/**
 * Shared by the full form and the address update. Ten characters fit a ZIP code with its
 * four-digit extension and dash.
 */
const ADDRESS: Row[] = [
  { name: 'line1', label: 'Street address', autoCapitalize: 'words', maxLength: 150 },
  { name: 'line2', label: 'Apartment or unit (optional)', maxLength: 100 },
  { name: 'city', label: 'City', autoCapitalize: 'words', maxLength: 100 },
  { name: 'state', label: 'State', autoCapitalize: 'characters', maxLength: 2 },
  { name: 'postalCode', label: 'ZIP code', keyboardType: 'number-pad', maxLength: 10 },
];

/**
 * The name is left out of the spread and serves as key, as lookup in kycForm and as the patch's
 * only key, so an edit of the city sends { city: text }.
 */
function Rows({ rows, flow, state }: StripeStepProps & { rows: Row[] }) {
  return rows.map(({ name, ...row }) => (
    <StripeField
      key={name}
      {...row}
      value={state.kycForm[name]}
      onChangeText={(text) => flow.editKyc({ [name]: text })}
      editable={!state.busy}
    />
  ));
}

export function KycStep({ flow, state }: StripeStepProps) {
  // supplementOnly cuts the form from nine rows (2 + 2 + 5) to the two of BIRTH_AND_NUMBER.
  const { busy, supplementOnly } = state;
  return (
    <StripeStepPage
      title={supplementOnly ? 'Additional identity details' : 'Verify your identity'}
      text={SENT_TO_STRIPE}
      action={{ label: 'Submit to Stripe', onPress: flow.submitKyc, disabled: busy }}
    >
      <Rows
        flow={flow}
        state={state}
        rows={supplementOnly ? BIRTH_AND_NUMBER : [...NAMES, ...BIRTH_AND_NUMBER, ...ADDRESS]}
      />
    </StripeStepPage>
  );
}

/**
 * Edits the same kycForm as KycStep, so the fields open with whatever address it holds.
 */
export function AddressStep({ flow, state }: StripeStepProps) {
  return (
    <StripeStepPage
      title="Update your address"
      text={SENT_TO_STRIPE}
      action={{ label: 'Update address', onPress: flow.updateAddress, disabled: state.busy }}
    >
      <Rows flow={flow} state={state} rows={ADDRESS} />
    </StripeStepPage>
  );
}

export function IdentityStep({ flow, state }: StripeStepProps) {
  return (
    <StripeStepPage
      title="Photo ID verification"
      text="Stripe needs to check your photo ID and selfie before this deposit can continue."
      action={{ label: 'Verify with Stripe', onPress: flow.verifyIdentity, disabled: state.busy }}
    />
  );
}

/**
 * The page sets no timer of its own; its button asks the flow to refresh the customer.
 */
export function PendingStep({ flow, state }: StripeStepProps) {
  return (
    <StripeStepPage
      title="Verification in progress"
      text="Stripe is reviewing your information. Check again to continue when the review is complete."
      action={{
        label: 'Check verification status',
        onPress: flow.refreshCustomer,
        disabled: state.busy,
      }}
    />
  );
}
