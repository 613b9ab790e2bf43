/*
 * Shows the chat pieces in a working thread: a header, some fixed messages, the messages sent here
 * and a composer. Typed text and attached photos live in state until `send` moves them into
 * `sent`, which is drawn after the fixed messages. Nothing leaves the screen: timers play the part
 * of picking a photo and of delivering a message.
 */
import { useState } from 'react';
import { ScrollView, View } from 'react-native';
import { Avatar, Chip, colors, PAGE_PAD, Row, SHEET_HEADER_TOP, space, Text } from '@/ui';
import { type AttachedPhoto, ChatBubble, ChatComposer, DayStamp, ThreadHeader } from '../chat';
import { PHOTO } from './photo';

export function ChatSection() {
  const [text, setText] = useState('');
  // One photo is attached from the start, so the composer can be seen with a picture at once.
  // Removal goes by `path`, so paths must differ even where the picture is the same.
  const [photos, setPhotos] = useState<AttachedPhoto[]>([{ path: 'hills', uri: PHOTO }]);
  const [adding, setAdding] = useState(false);
  const [sent, setSent] = useState<{ text: string; photos: string[]; pending: boolean }[]>([]);

  // `adding` is true for the 800 ms until the photo arrives, which lets the composer show its
  // waiting state.
  const addPhoto = () => {
    setAdding(true);
    setTimeout(() => {
      // The time in the path sets this photo apart from others with the same `uri`. The list is
      // taken from the updater because it may have changed during the wait, for instance when a
      // photo was removed.
      setPhotos((all) => [...all, { path: `hills ${Date.now()}`, uri: PHOTO }]);
      setAdding(false);
    }, 800);
  };
  const send = () => {
    // The message is built from the text and photos of this render, so emptying the composer just
    // below does not empty the message. Only the `uri` of each photo is kept, and the field names
    // match the props of `ChatBubble`, onto which the message is spread.
    setSent((all) => [...all, { text: text.trim(), photos: photos.map(({ uri }) => uri), pending: true }]);
    setText('');
    setPhotos([]);
    // The message stands as pending for 1.5 seconds. The updater works on the list as it is by
    // then, so messages added in the meantime are kept.
    setTimeout(() => setSent((all) => all.map((message) => ({ ...message, pending: false }))), 1500);
  };

  return (
    <View style={{ flex: 1, paddingTop: SHEET_HEADER_TOP, backgroundColor: colors.bg }}>
      <ThreadHeader
        title="Chat with us"
        subtitle="Usually back within a day"
        onClose={() => {}}
        right={<Chip label="Open" />}
      />
      <ScrollView
        style={{ flex: 1 }}
        contentContainerStyle={{ padding: PAGE_PAD }}
        keyboardShouldPersistTaps="handled"
      >
        <DayStamp label="Yesterday" />
        <ChatBubble mine={false} showFace={false} text="Hello Sam. What can we help with?" time="" />
        <ChatBubble
          mine={false}
          text="You can send a picture of the receipt too, if that is easier than typing it all."
          time="4:12 pm"
        />
        <ChatBubble mine text="The hills came out upside down." photos={[PHOTO]} time="4:20 pm" />
        <DayStamp label="Today" />
        <ChatBubble
          mine={false}
          face={<Avatar name="Priya" size="xs" />}
          text=""
          photos={[PHOTO]}
          time="9:01 am"
        >
          <Row style={{ gap: space[2] }}>
            <Chip label="👍 3" selected onPress={() => {}} />
            <Chip label="🎉 1" onPress={() => {}} />
          </Row>
        </ChatBubble>
        <ChatBubble mine text="Thanks" time="9:05 am" />
        {sent.map((message, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: messages never change places
          <ChatBubble key={index} mine time="Now" {...message} />
        ))}
        <Text variant="caption" color={colors.textMuted}>
          Sent here: {sent.length}
        </Text>
      </ScrollView>
      <ChatComposer
        value={text}
        onChangeText={setText}
        photos={photos}
        maxPhotos={3}
        addingPhoto={adding}
        onAddPhoto={addPhoto}
        onRemovePhoto={({ path }) => setPhotos((all) => all.filter((photo) => photo.path !== path))}
        onSend={send}
      />
    </View>
  );
}
