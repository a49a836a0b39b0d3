/*
 * Draws the sheet in which somebody sees the amount on offer and takes it. The state and the
 * actions come from useCashOut; the sheet chooses what to show from offer and busy. Busy without
 * an offer means the amount is being checked, busy with one means the cash-out is running, and
 * neither means the check failed, which leads to the button that asks again.
 */
import { StyleSheet, Text, View } from 'react-native';
import { displayRewardCents } from '../money/format';
import { Callout } from '../ui/Callout';
import { Cta } from '../ui/Cta';
import { Image } from '../ui/Image';
import { murnAssets } from '../ui/murnAssets';
import { Sheet } from '../ui/Sheet';
import { Bone, SkeletonGroup } from '../ui/Skeleton';
import { colors, textStyles } from '../ui/theme';
import { useCashOut } from './useCashOut';

/**
 * onTaken is also called when it is unknown whether the cash-out went out, so it doesn't prove
 * that money was sent.
 */
type Props = { userId: string; onClose: () => void; onTaken: () => void };

export function CashOutSheet({ userId, onClose, onTaken }: Props) {
  const { offer, note, busy, cashOut, retry } = useCashOut(userId, onTaken);
  // The note is independent of the offer: after a refusal, the reason can stand beside a freshly
  // checked amount. The button can't be pressed until there is an offer.
  return (
    <Sheet title="Cash out rewards" onClose={onClose} bodyStyle={styles.body}>
      <Image source={murnAssets.murnCoin} contentFit="contain" style={styles.coin} />
      {offer ? (
        <Text testID="cash-out-amount" style={styles.amount}>
          {displayRewardCents(offer.amountAtomic)}
        </Text>
      ) : busy ? (
        <SkeletonGroup label="Checking your rewards" fill={false}>
          <Bone width={140} height={40} />
        </SkeletonGroup>
      ) : null}
      {offer ? (
        <Text style={styles.text}>
          Goes to your Murn balance, free of charge. It usually arrives within a minute.
        </Text>
      ) : null}
      {note ? <Callout tone="warning" text={note} urgent /> : null}
      <View style={styles.action}>
        {offer || busy ? (
          <Cta
            label={offer && busy ? 'Cashing out…' : 'Cash out'}
            onPress={() => void cashOut()}
            figures={offer?.amountAtomic}
            disabled={!offer}
            loading={busy}
          />
        ) : (
          <Cta label="Check again" onPress={retry} />
        )}
      </View>
    </Sheet>
  );
}

const styles = StyleSheet.create({
  body: { gap: 16 },
  coin: { width: 88, height: 88 },
  amount: { ...textStyles.hero, fontVariant: ['tabular-nums'], color: colors.textHigh },
  text: { ...textStyles.body, maxWidth: 300, textAlign: 'center', color: colors.textMid },
  action: { alignSelf: 'stretch', marginTop: 8 },
});
