/*
 * Maps section names to the components that draw them and renders the one asked for. The table is
 * the single source: the type of valid names, the list used for lookup and the text of the error
 * all derive from it. A name goes in as a plain string, is narrowed to a known key, and then picks
 * its component.
 */
import type { ComponentType } from 'react';
import { ChatSection } from './chat-section';
import { ControlsSection } from './controls-section';
import { DriftingSection } from './drifting-section';
import { FoldingSection } from './folding-section';
import { FoundationsSection } from './foundations-section';
import { HeadersSection } from './headers-section';
import { HeroesSection } from './heroes-section';
import { IconsSection } from './icons-section';
import { ListsSection } from './lists-section';
import { LoadingSection } from './loading-section';
import { PeopleSection } from './people-section';
import { PhotoSection } from './photo-section';
import { PickersSection } from './pickers-section';
import { PlusMenuSection } from './plus-menu-section';
import { QuestionSheetSection, QuestionsSection } from './questions-section';
import { SheetSection } from './sheet-section';
import { SlideSection } from './slide-section';
import { StatesSection } from './states-section';
import { StatusSection } from './status-section';
import { WorkingSection } from './working-section';

/**
 * To add a section, import it and give it a key here. The satisfies check makes each value a
 * component that needs no props, yet keeps the exact keys, which a plain Record<string,
 * ComponentType> annotation would widen to string.
 */
const SECTIONS = {
  foundations: FoundationsSection,
  icons: IconsSection,
  headers: HeadersSection,
  controls: ControlsSection,
  people: PeopleSection,
  lists: ListsSection,
  states: StatesSection,
  heroes: HeroesSection,
  sheet: SheetSection,
  photo: PhotoSection,
  pickers: PickersSection,
  questions: QuestionsSection,
  question: QuestionSheetSection,
  loading: LoadingSection,
  status: StatusSection,
  chat: ChatSection,
  menu: PlusMenuSection,
  slide: SlideSection,
  working: WorkingSection,
  folding: FoldingSection,
  drifting: DriftingSection,
} satisfies Record<string, ComponentType>;

type GallerySection = keyof typeof SECTIONS;

/**
 * Object.keys returns string[], hence the cast. It holds for this literal, whose keys are fixed
 * where it is written.
 */
const gallerySections = Object.keys(SECTIONS) as GallerySection[];

/** The kit in all its states at phone size, for development and for the tests that look at it. */
export function Gallery({ section }: { section: string }) {
  // Finding the name in the list turns a loose string into a GallerySection without a cast. It
  // also matches the table's own keys alone, so "toString" is refused although every object
  // inherits it.
  const Section = gallerySections.find((name) => name === section);
  if (!Section) {
    // An unknown or empty name fails loudly and lists the valid ones, rather than leaving a blank
    // screen that could pass for a section.
    throw new Error(`The gallery has no section "${section}"; it has ${gallerySections.join(', ')}.`);
  }
  // The capital letter is needed: JSX reads a lower-case tag as a built-in element, not as a
  // variable holding a component.
  const Content = SECTIONS[Section];
  return <Content />;
}
