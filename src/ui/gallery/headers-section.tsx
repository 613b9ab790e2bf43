/*
 * Lays out the kinds of header side by side: app headers, sheet headers, page heads and section
 * titles. One app header goes through the screen's header prop, as on a real page, while the
 * others sit in the scrolled content as specimens. SheetFrame gives the sheet headers the card and
 * the padding they would have in a sheet. Nothing here holds state, and the buttons all share one
 * empty handler.
 */
import { View } from 'react-native';
import {
  Avatar,
  Card,
  colors,
  HeadButton,
  PAGE_PAD,
  PageHead,
  Row,
  radius,
  Screen,
  SectionTitle,
  SHEET_HEADER_TOP,
  SheetHeader,
  space,
  Text,
} from '@/ui';
import { AppHeader } from '../headers/app-header';
import { Specimen } from './specimen';

/**
 * Stands in where a press handler is wanted, so the controls are drawn as pressable while a press
 * changes nothing.
 */
const nothing = () => {};

export function HeadersSection() {
  // The two app headers inside the page take a horizontal margin of -PAGE_PAD, which widens them
  // by that much on each side to undo the page's inset. The long name tries how a title shares its
  // line with an avatar and an action, and the dark one takes its own background colour. The
  // second sheet header differs from the first by passing a flow with a way back, and the second
  // page head by aligning left and turning its band off.
  return (
    <Screen
      header={
        <AppHeader
          title="Thornbury Terrace"
          actions={[
            { icon: 'search', label: 'Search', onPress: nothing },
            { icon: 'notifications-outline', label: 'Notifications', onPress: nothing, dot: true },
          ]}
        />
      }
    >
      <Specimen title="App headers">
        <AppHeader
          title="Maximiliana Featherstonehaugh-Cholmondeley"
          leading={<Avatar name="Maximiliana" />}
          actions={[{ icon: 'ellipsis-horizontal', label: 'More', onPress: nothing, disabled: true }]}
          style={{ marginHorizontal: -PAGE_PAD }}
        />
        <AppHeader
          title="Byron Bay"
          leading="🏖️"
          variant="dark"
          background={colors.tripDeep}
          actions={[{ icon: 'settings-outline', label: 'Trip settings', onPress: nothing, dot: true }]}
          statusBar={false}
          style={{ marginHorizontal: -PAGE_PAD }}
        />
      </Specimen>
      <Specimen title="Sheet headers">
        <SheetFrame>
          <SheetHeader
            title="House name"
            onClose={nothing}
            right={
              <Text variant="bodyStrong" color={colors.accentInk}>
                Save
              </Text>
            }
          />
        </SheetFrame>
        <SheetFrame>
          <SheetHeader title="Split a bill with somebody new" onClose={nothing} flow={{ onBack: nothing }} />
        </SheetFrame>
      </Specimen>
      <Specimen title="Page heads">
        <Card>
          <PageHead title="Where did it go?" caption="Every dollar of this house, by who and by what." />
        </Card>
        <Card title="A card with a title" pad="compact">
          <PageHead title="Left, no band" align="left" band={false} caption="Sits where the text begins.">
            <Row style={{ gap: space[2], marginTop: space[3] }}>
              <HeadButton icon="share-up" label="Share" onPress={nothing} />
              <HeadButton icon="create-outline" label="Edit" onPress={nothing} />
            </Row>
          </PageHead>
        </Card>
      </Specimen>
      <SectionTitle action={{ label: 'See all', onPress: nothing }}>Recent</SectionTitle>
      <SectionTitle detail="12 days">At home</SectionTitle>
      <SectionTitle variant="caption" detail="$86.40">
        Earlier this month
      </SectionTitle>
    </Screen>
  );
}

/**
 * Draws a card-coloured box with rounded corners round a sheet header, since here no sheet is open
 * to supply them. The top padding comes from SHEET_HEADER_TOP, so the header's distance from the
 * edge follows the shared constant instead of a number copied here.
 */
function SheetFrame({ children }: { children: React.ReactNode }) {
  return (
    <View
      style={{
        backgroundColor: colors.card,
        borderRadius: radius.lg,
        paddingHorizontal: PAGE_PAD,
        paddingTop: SHEET_HEADER_TOP,
      }}
    >
      {children}
    </View>
  );
}
