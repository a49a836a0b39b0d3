/*
 * Lets an owner choose a successor or delete the guild. The sheet holds the choice, the search
 * text and the last error itself, while the work is done by the callbacks it is given. Choosing a
 * row enables the transfer button, and deleting goes through a separate confirmation. A transfer
 * and a deletion block each other, since both feed one busy flag. The layout adapts to the number
 * of candidates and to the height of the window.
 */
import { useState } from 'react';
import { Keyboard, SectionList, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { ActionDialog } from '../../ui/ActionDialog';
import { SearchField } from '../../ui/SearchField';
import { Sheet } from '../../ui/Sheet';
import { CARD_SURFACE, colors, fonts, textStyles } from '../../ui/theme';
import { DangerLink } from '../DangerLink';
import { GuildButtons } from '../GuildButtons';
import { Problem } from '../Problem';
import { SheetHead } from '../SheetHead';
import { CandidateRow } from './CandidateRow';
import { SEARCH_MIN_CANDIDATES, type TransferCandidate } from './transferCandidates';

type Props = {
  guildName: string;
  candidates: readonly TransferCandidate[];
  /** The guild is being deleted. */
  deleting?: boolean;
  onClose: () => void;
  /** Gives what went wrong, or null once the guild is handed over. */
  onTransfer: (userId: string) => Promise<string | null>;
  onDelete: () => void;
};

/**
 * Sets the order of the sections, admins first. A candidate whose role isn't listed here would not
 * appear in the list.
 */
const GROUPS = [
  { role: 'admin', label: 'Admins' },
  { role: 'member', label: 'Members' },
];

/** A window lower than this leaves the list no room beside the rest: the whole sheet scrolls. */
const LOW = 600;

/** An owner can't just leave: they choose who takes over, or delete the guild. */
export function GuildTransferSheet(props: Props) {
  const { guildName, candidates, deleting = false, onClose, onTransfer, onDelete } = props;
  // Held here and not in the list, so a search that hides the chosen row doesn't undo the choice.
  const [selected, setSelected] = useState<string | null>(null);
  const [confirms, setConfirms] = useState(false);
  const [query, setQuery] = useState('');
  const [transferring, setTransferring] = useState(false);
  // Deleting is reported by the parent and transferring is known here; either one turns off the
  // rows, Cancel, the transfer button and the delete link.
  const busy = transferring || deleting;
  const [error, setError] = useState<string | null>(null);
  // With nobody to choose from, the list and the transfer button are left out and only deletion is
  // offered.
  const isAlone = candidates.length === 0;
  // From this many candidates on, the sheet gains a search field, takes the full height and makes
  // way for the keyboard. A shorter list needs none of the three.
  const areMany = candidates.length >= SEARCH_MIN_CANDIDATES;
  // Measured on every render, so turning the device can switch it. A height of 568 counts as low,
  // while exactly 600 doesn't.
  const isLow = useWindowDimensions().height < LOW;

  async function transfer() {
    // Also narrows selected to a string for the call below.
    if (!selected || busy) return;
    setTransferring(true);
    setError(null);
    // The callback must resolve with its error text and not reject, because the lines after this
    // one are what show the error and free the buttons.
    const failure = await onTransfer(selected);
    // On success the flag stays set, so the buttons remain off until the parent takes the sheet
    // away.
    if (failure === null) return;
    setError(failure);
    setTransferring(false);
  }
  // An error belongs to the attempt before, so a new choice clears it. The keyboard goes too, as
  // it may still be open from the search.
  const choose = (userId: string) => {
    setSelected(userId);
    setError(null);
    Keyboard.dismiss();
  };

  return (
    <Sheet
      hasClose
      onClose={onClose}
      scroll={isLow}
      fullHeight={areMany}
      avoidKeyboard={areMany}
      bodyStyle={styles.body}
    >
      <SheetHead title="Transfer & Leave Guild" onClose={onClose} />
      <Text style={styles.note}>
        {isAlone
          ? `There’s no one in ${guildName} to hand it over to yet. You can delete it instead.`
          : `You own ${guildName}. Pick who takes over, then you’ll leave. They’ll be able to edit or delete it and manage everyone.`}
      </Text>
      {areMany ? (
        <SearchField
          value={query}
          onChange={setQuery}
          placeholder="Search members"
          clearable
          autoCapitalize="none"
          returnKeyType="done"
        />
      ) : null}
      {isAlone ? null : (
        <Candidates
          candidates={candidates}
          query={query.trim()}
          selected={selected}
          busy={busy}
          onChoose={choose}
          isLow={isLow}
        />
      )}
      <Problem text={error} />
      <View style={styles.footer}>
        {isAlone ? null : (
          <GuildButtons
            onCancel={onClose}
            cancelDisabled={busy}
            label={transferring ? 'Transferring…' : 'Transfer & Leave'}
            busy={transferring}
            disabled={!selected || busy}
            onConfirm={transfer}
          />
        )}
        <DangerLink
          label={deleting ? 'Deleting…' : 'Delete the guild instead'}
          disabled={busy}
          onPress={() => setConfirms(true)}
        />
      </View>
      <ActionDialog
        dialog={
          confirms
            ? {
                title: `Delete ${guildName}?`,
                message:
                  'The guild, its chat and its invite links will be gone for every member. This can’t be undone.',
                layout: 'row',
                actions: [
                  { label: 'Cancel' },
                  { label: 'Delete', tone: 'destructive', onPress: onDelete },
                ],
              }
            : null
        }
        onClose={() => setConfirms(false)}
      />
    </Sheet>
  );
}

type CandidatesProps = {
  candidates: readonly TransferCandidate[];
  query: string;
  selected: string | null;
  busy: boolean;
  onChoose: (userId: string) => void;
  isLow: boolean;
};

function Candidates({ candidates, query, selected, busy, onChoose, isLow }: CandidatesProps) {
  // Ignores case and matches anywhere in the name: "an" finds both "Ann" and "Hannah". An empty
  // query is contained in every name, so it keeps everyone.
  const shown = candidates.filter(({ name }) => name.toLowerCase().includes(query.toLowerCase()));
  // Filtering keeps the order the candidates came in within each group.
  const groups = GROUPS.map(({ role, label }) => ({
    label,
    data: shown.filter((candidate) => candidate.role === role),
  }));
  // Groups left empty by the search are dropped, so no heading stands alone; once both are gone
  // the list is empty and says that no one matches. On a low window the card's height is capped,
  // because the sheet around it scrolls and the list has to scroll inside that. Handled taps
  // persist, so a row can be chosen in one tap while the keyboard is open.
  return (
    <View accessibilityRole="radiogroup" style={[styles.card, isLow && styles.lowCard]}>
      <SectionList
        sections={groups.filter(({ data }) => data.length > 0)}
        keyExtractor={({ userId }) => userId}
        renderSectionHeader={({ section }) => <Text style={styles.group}>{section.label}</Text>}
        renderItem={({ item }) => (
          <CandidateRow
            candidate={item}
            checked={item.userId === selected}
            disabled={busy}
            onChoose={onChoose}
          />
        )}
        ListEmptyComponent={<Text style={styles.nobody}>No one matches “{query}”.</Text>}
        windowSize={5}
        stickySectionHeadersEnabled={false}
        nestedScrollEnabled
        bounces={false}
        keyboardShouldPersistTaps="handled"
      />
    </View>
  );
}

const styles = StyleSheet.create({
  body: { alignItems: 'stretch', gap: 16, flexShrink: 1 },
  note: { ...textStyles.bodySmall, color: colors.textMid },
  card: {
    ...CARD_SURFACE,
    flexShrink: 1,
    borderRadius: 20,
    overflow: 'hidden',
    backgroundColor: colors.white,
  },
  lowCard: { maxHeight: 220 },
  group: {
    ...textStyles.badge,
    fontFamily: fonts.semibold,
    paddingTop: 12,
    paddingHorizontal: 16,
    letterSpacing: 0.6,
    textTransform: 'uppercase',
    color: colors.textMid,
  },
  nobody: { ...textStyles.bodySmall, padding: 24, textAlign: 'center', color: colors.textMid },
  footer: { marginTop: 'auto', gap: 8 },
});
