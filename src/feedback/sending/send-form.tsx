/*
 * Draws the form for a report and, once there is a receipt, the thanks that replace it. useReport
 * supplies the message, type, screenshots, switches and progress as one object, and the components
 * here read from it and call its setters and actions. The only state kept here is whether the
 * message field has focus. The service's config and the account decide which parts of the form
 * appear.
 */
import { router } from 'expo-router';
import { useState } from 'react';
import { ActivityIndicator, StyleSheet, TextInput, View } from 'react-native';
import { type FeedbackReceipt, type FeedbackType, MESSAGE_MAX } from '@/core/feedback-service/client';
import { FEEDBACK_TYPES, typeLabel } from '@/core/feedback-service/labels';
import { scaledText } from '@/ui/base/scaled-text';
import { Press } from '@/ui/controls/press';
import { Icon, type IconName } from '@/ui/icons/icon';
import { SpokenImage } from '@/ui/photos/spoken-image';
import { Problem, QuietButton } from './parts';
import { N, NText, type RilvaFonts, RilvaMark, RilvaSwitch, RilvaTag, rilvaType } from './rilva-kit';
import { type Report, useReport } from './use-report';

/**
 * The Record type makes the compiler ask for an entry whenever a FeedbackType is added. The names
 * and the order of the choices come from FEEDBACK_TYPES, not from here.
 */
const TYPES: Readonly<Record<FeedbackType, { hint: string; icon: IconName; placeholder: string }>> = {
  bug: {
    hint: 'Something is broken',
    icon: 'bug-outline',
    placeholder: 'What happened? What did you expect to happen?',
  },
  feature: {
    hint: 'Something you need',
    icon: 'sparkles-outline',
    placeholder: 'What would you like to be able to do?',
  },
  idea: { hint: 'Anything else', icon: 'bulb-outline', placeholder: 'Tell us what you are thinking.' },
};

/**
 * The tabs belong to the parent, so the receipt can only ask for a change through onSeeMine.
 */
type SendFormProps = { fonts: RilvaFonts; onSeeMine: () => void };

/** The pane on which a report is written, and then its receipt. */
export function SendForm({ fonts, onSeeMine }: SendFormProps) {
  // Called once here and handed down, so that the field, the screenshots and the send button all
  // work on the same report.
  const report = useReport();
  const { config, account, receipt, error } = report;
  const type = rilvaType(fonts);
  // The receipt alone decides which side is shown. Screenshots need both the flag and a limit
  // above 0, so a limit of 0 hides the block even when the flag is set. If the config asks about
  // email, an account gets the switch and anyone else gets the login row; if it does not, neither
  // appears. The closing sentence tells people what is sent, so it has to be kept in step with
  // what useReport puts into a report.
  return (
    <View style={styles.page}>
      {receipt ? (
        <Sent receipt={receipt} fonts={fonts} onSeeMine={onSeeMine} onAgain={report.sendAnother} />
      ) : (
        <>
          <TypeChoice chosen={report.type} onChoose={report.setType} fonts={fonts} />
          <MessageField report={report} fonts={fonts} />
          {config.screenshots && config.maxImages > 0 && <Screenshots report={report} fonts={fonts} />}
          {config.askEmail &&
            (account ? (
              <RilvaSwitch
                value={report.wantsEmail}
                onValueChange={report.setWantsEmail}
                title="Email me updates"
                caption={account.email ? `Sent to ${account.email} when this changes` : undefined}
                fonts={fonts}
              />
            ) : (
              <LogInRow fonts={fonts} />
            ))}
          <RilvaSwitch
            value={report.withTrail}
            onValueChange={report.setWithTrail}
            title="Include what happened before"
            caption="Recent screens and errors. Never what you typed."
            fonts={fonts}
          />
          {error && <Problem text={error} fonts={fonts} />}
          <SendButton report={report} fonts={fonts} />
          <NText style={[type.body, styles.small]}>
            {account
              ? 'Goes to Orvik Studio with your name, your email and the app and Android version. Not your house.'
              : 'Goes to Orvik Studio with the app version and Android version. Not your name or your house.'}
          </NText>
        </>
      )}
    </View>
  );
}

type TypeChoiceProps = {
  chosen: FeedbackType;
  onChoose: (type: FeedbackType) => void;
  fonts: RilvaFonts;
};

function TypeChoice({ chosen, onChoose, fonts }: TypeChoiceProps) {
  const type = rilvaType(fonts);
  return (
    <View accessibilityRole="radiogroup" accessibilityLabel="What is it about?" style={styles.types}>
      {FEEDBACK_TYPES.map(({ key, label }, position) => {
        const selected = key === chosen;
        const { hint, icon } = TYPES[key];
        // Label and hint are joined into one spoken name, since the choice is read as a single
        // radio button. The dividing line starts with the second choice, because the group already
        // has a border on its left. The bar of the chosen one is positioned absolutely and so does
        // not move the content.
        return (
          <Press
            key={key}
            role="radio"
            selected={selected}
            label={`${label}, ${hint}`}
            onPress={() => onChoose(key)}
            style={[
              styles.type,
              position > 0 && { borderLeftWidth: 1, borderLeftColor: N.line },
              { backgroundColor: selected ? N.bg : N.fill },
            ]}
          >
            {selected && <View style={styles.chosenBar} />}
            <Icon name={icon} size={18} color={selected ? N.accent : N.muted} />
            <NText style={[type.medium, { letterSpacing: -0.14 }]}>{label}</NText>
            <NText style={[type.body, styles.small]}>{hint}</NText>
          </Press>
        );
      })}
    </View>
  );
}

function MessageField({ report, fonts }: { report: Report; fonts: RilvaFonts }) {
  // Used only for the colour of the border, so it stays out of the report.
  const [focused, setFocused] = useState(false);
  const type = rilvaType(fonts);
  const { problem } = report;
  // The visible caption is hidden from screen readers because the input carries the same name and
  // would otherwise be announced twice. The ref comes from the report, which lets the code behind
  // it reach the input. For the border a problem outranks focus, so the field stays marked while
  // it is being corrected. The input itself stops at MESSAGE_MAX characters.
  return (
    <View style={{ gap: 8 }}>
      <NText aria-hidden style={type.label}>
        Your message
      </NText>
      <TextInput
        ref={report.field}
        multiline
        accessibilityLabel="Your message"
        value={report.message}
        onChangeText={report.setMessage}
        maxLength={MESSAGE_MAX}
        placeholder={TYPES[report.type].placeholder}
        placeholderTextColor={N.muted}
        selectionColor={N.accent}
        onFocus={() => setFocused(true)}
        onBlur={() => setFocused(false)}
        style={[
          scaledText(type.body, Infinity),
          styles.field,
          { borderColor: problem ? N.err : focused ? N.accent : N.line },
        ]}
      />
      {problem && <Problem text={problem} fonts={fonts} />}
    </View>
  );
}

function Screenshots({ report, fonts }: { report: Report; fonts: RilvaFonts }) {
  const { shots, adding, config } = report;
  // The uri is the key of each picture, so the list relies on no two shots having the same one.
  // Removal passes the shot itself and not its position, while the spoken numbers start at 1 and
  // move up after a removal. The add tile disappears at the limit: with maxImages 1 it is gone
  // after one picture. It is disabled while a picture is being added, so a second press cannot
  // start another one meanwhile.
  return (
    <View style={{ gap: 8 }}>
      <NText style={rilvaType(fonts).label}>{`Screenshots (up to ${config.maxImages})`}</NText>
      <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: 12 }}>
        {shots.map((shot, position) => (
          <View key={shot.uri}>
            <SpokenImage
              source={{ uri: shot.uri }}
              label={`Screenshot ${position + 1}`}
              style={styles.shot}
            />
            <Press
              label={`Remove screenshot ${position + 1}`}
              onPress={() => report.removeShot(shot)}
              reach={8}
              style={styles.removeShot}
            >
              <Icon name="close" size={14} color="#fff" />
            </Press>
          </View>
        ))}
        {shots.length < config.maxImages && (
          <Press
            label={adding ? 'Adding screenshot' : 'Add a screenshot'}
            busy={adding}
            disabled={adding}
            onPress={report.addShot}
            style={[styles.shot, styles.addShot, adding && { opacity: 0.5 }]}
          >
            {adding ? <ActivityIndicator color={N.accent} /> : <Icon name="add" size={20} color={N.accent} />}
          </Press>
        )}
      </View>
    </View>
  );
}

function LogInRow({ fonts }: { fonts: RilvaFonts }) {
  const type = rilvaType(fonts);
  // The login screen is pushed on top of this one, so going back from it leads here again.
  return (
    <View style={styles.logIn}>
      <NText style={[type.body, { flex: 1, color: N.soft }]}>Want updates by email?</NText>
      <Press label="Log in to get updates" role="link" onPress={() => router.push('/sign-in')} reach={12}>
        <NText style={[type.medium, { textDecorationLine: 'underline', textDecorationColor: N.accent }]}>
          Log in
        </NText>
      </Press>
    </View>
  );
}

function SendButton({ report, fonts }: { report: Report; fonts: RilvaFonts }) {
  const { sending, adding } = report;
  // A picture that is still being added blocks sending as well; otherwise the report could leave
  // without it.
  const busy = sending || adding;
  // The label is put in lower case to fit the sentence: the type bug gives "Send bug". The tests
  // find the button by this text.
  const text = sending ? 'Sending…' : `Send ${typeLabel(report.type).toLowerCase()}`;
  // Disabling the button while busy keeps a second press from sending the same report twice.
  return (
    <Press
      label={busy ? 'Sending' : text}
      busy={busy}
      disabled={busy}
      onPress={report.send}
      reach={2}
      style={[styles.send, busy && { opacity: 0.35 }]}
      pressedStyle={{ opacity: 0.85 }}
    >
      <NText style={[rilvaType(fonts).medium, { letterSpacing: -0.14, color: N.btnFg }]}>{text}</NText>
      <Icon name="arrow-forward" size={16} color={N.btnFg} />
    </Press>
  );
}

type SentProps = {
  /**
   * Its number is shown only when above 0: 7 gives "#7 Received", 0 gives just "Received".
   */
  receipt: FeedbackReceipt;
  fonts: RilvaFonts;
  onSeeMine: () => void;
  /**
   * Bound to sendAnother. The form returns only when the report no longer has a receipt.
   */
  onAgain: () => void;
};

function Sent({ receipt, fonts, onSeeMine, onAgain }: SentProps) {
  const type = rilvaType(fonts);
  // `accessible` joins the thanks into one element, and the polite live region reads it out once
  // the current speech has ended. The buttons stand outside that element, because inside it a
  // screen reader could not reach them one by one.
  return (
    <>
      <View accessible accessibilityLiveRegion="polite" style={{ gap: 16, paddingTop: 24 }}>
        <RilvaMark width={64} />
        <RilvaTag dot text={receipt.number > 0 ? `#${receipt.number} Received` : 'Received'} fonts={fonts} />
        <NText style={[type.medium, { fontSize: 22, lineHeight: 28, letterSpacing: -0.66 }]}>
          Thanks, we got it.
        </NText>
        <NText style={[type.body, { color: N.soft }]}>
          {receipt.updates_by_email
            ? 'We’ll email you when it changes. You can also follow it under My requests.'
            : 'You can follow what happens to it under My requests.'}
        </NText>
      </View>
      <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: 12 }}>
        <QuietButton title="See my requests" icon="arrow-forward" onPress={onSeeMine} fonts={fonts} />
        <QuietButton title="Send another" onPress={onAgain} fonts={fonts} />
      </View>
    </>
  );
}

/**
 * Side of a thumbnail and of the add tile, which share styles.shot so that they line up in the
 * row.
 */
const SHOT = 72;

/**
 * `field` has no border colour because MessageField sets it from its state. Its textAlignVertical
 * is needed on Android, where the text would otherwise start in the middle of the tall box.
 * `addShot` is laid over `shot` and must follow it in the style array. In `send`, space-between
 * puts the text at the left and the arrow at the right.
 */
const styles = StyleSheet.create({
  page: { padding: 20, gap: 20 },
  small: { fontSize: 12, lineHeight: 16, color: N.muted },
  types: { flexDirection: 'row', borderWidth: 1, borderColor: N.line },
  type: { flex: 1, gap: 4, padding: 12 },
  chosenBar: { position: 'absolute', top: 0, left: 0, right: 0, height: 2, backgroundColor: N.accent },
  field: {
    minHeight: 112,
    padding: 12,
    textAlignVertical: 'top',
    borderWidth: 1,
    borderRadius: N.radius,
    backgroundColor: N.fill,
    outlineWidth: 0,
  },
  shot: { width: SHOT, height: SHOT, backgroundColor: N.fill },
  addShot: {
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderStyle: 'dashed',
    borderColor: N.line,
  },
  removeShot: {
    position: 'absolute',
    top: 0,
    right: 0,
    width: 22,
    height: 22,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(8,9,11,0.75)',
  },
  logIn: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    padding: 12,
    borderWidth: 1,
    borderColor: N.line,
  },
  send: {
    minHeight: 40,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: 14,
    backgroundColor: N.btn,
  },
});
