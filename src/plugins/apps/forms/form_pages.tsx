/*
 * Draws the page that `useFormPages` currently holds: its header text, its fields and its buttons.
 * The hook keeps the values, errors and requests, while this component passes changes, lookups and
 * presses to it and draws what comes back. The only things kept here are the scroller and the
 * positions of the fields, which are used to bring a field into view when the hook asks for it. A
 * form is sent either from the button in the header or from its own buttons below the fields,
 * never from both.
 */
import {useRef} from 'react';
import {defineMessage, useIntl} from 'react-intl';
import {type ScrollView, StyleSheet, View} from 'react-native';
import {SafeAreaView} from 'react-native-safe-area-context';

import {Button} from '@/components/button';
import {useClock} from '@/components/dates/use_clock';
import {Footer} from '@/components/forms/footer';
import {useModalHeader} from '@/components/navigation_header/modal_header';
import {useHeaderButton} from '@/components/navigation_header/use_header_button';
import {LIST_COLUMN} from '@/constants/view';
import {KeyboardAwareScrollView} from '@/platform/keyboard';
import {useDidUpdate} from '@/utils/hooks/use_did_update';
import {secureGetFromRecord} from '@/utils/type_tests';

import {FormField} from './field';
import {FormText} from './form_text';
import {type FormPagesProps, useFormPages} from './use_form_pages';

type Props = Omit<FormPagesProps, 'zone'> & {closeTestID: string};

const SUBMIT = defineMessage({id: 'interactive_dialog.submit', defaultMessage: 'Submit'});

const ROOM_ABOVE_KEYBOARD = 62;

/** A form of one or several pages, each of which its app may change while it is filled in. */
export function FormPages({closeTestID, ...pages}: Props) {
  const {screen} = pages;
  const {zone} = useClock();
  const intl = useIntl();
  const scroller = useRef<Pick<ScrollView, 'scrollTo'>>(null);
  // The distance of each field from the top of its parent, noted at layout. A ref is enough, since
  // a new position need not cause another drawing.
  const tops = useRef(new Map<string | undefined, number>());
  const {form, fields, buttons, values, errors, wanted, isSubmitting, submit, change, lookUp} = useFormPages({
    ...pages,
    zone,
  });

  // Scrolls only after drawing: a browser stops scrolling when the pressed button loses the focus.
  useDidUpdate(() => {
    // Goes to the topmost of the wanted fields: with tops at 480 and 120 it scrolls to 120. A
    // field that hasn't been laid out counts as 0. With no wanted fields `Math.min` gives
    // Infinity, which the next line turns into the top of the page.
    const y = Math.min(...wanted.map((name) => tops.current.get(name) ?? 0));
    scroller.current?.scrollTo({y: Number.isFinite(y) ? y : 0});
  }, [wanted]);

  useModalHeader({title: form.title ?? '', closeTestID});
  // Hidden as soon as the form has buttons of its own, because then the pressed button has to
  // supply a value that this one lacks.
  useHeaderButton({
    text: form.submit_label || intl.formatMessage(SUBMIT),
    // Called without arguments on purpose: handing over `submit` itself would let anything the
    // button passes to its handler be taken for the value of a pressed button.
    onPress: () => submit(),
    disabled: isSubmitting,
    isBusy: isSubmitting,
    hidden: buttons.length > 0,
    testID: 'interactive_dialog.submit.button',
  });

  return (
    <SafeAreaView edges={['bottom', 'left', 'right']} style={styles.screen} testID='interactive_dialog.screen'>
      <KeyboardAwareScrollView
        ref={(view) => {
          scroller.current = view;
        }}
        bottomOffset={ROOM_ABOVE_KEYBOARD}
        keyboardShouldPersistTaps='handled'
        contentContainerStyle={styles.content}
      >
        <Footer errorText={errors.text} location={screen} />
        <FormText value={form.header} location={screen} />
        {fields.map((field) => {
          // The name ties the parts together: it is the key of the view, of its position in
          // `tops`, and of its value and error. Two fields with one name would share all of these.
          const name = field.name ?? '';
          return (
            <View
              key={name}
              collapsable={false}
              onLayout={({nativeEvent: {layout}}) => tops.current.set(name, layout.y)}
              style={isSubmitting && styles.untouchable}
            >
              <FormField
                field={field}
                value={secureGetFromRecord(values, name)}
                errorText={secureGetFromRecord(errors.fields, name)}
                onChange={(value) => change(field, value)}
                lookUp={(typed) => lookUp(field, typed)}
                location={screen}
              />
            </View>
          );
        })}
        {buttons.length > 0 && (
          <View style={styles.buttons}>
            {buttons.map(({label = '', value}) => (
              <Button key={value} size='lg' text={label} onPress={() => submit(value)} disabled={isSubmitting} />
            ))}
          </View>
        )}
      </KeyboardAwareScrollView>
    </SafeAreaView>
  );
}

/**
 * The gap in `content` applies between all children, so a part with nothing to show has to draw
 * null and not an empty view.
 */
const styles = StyleSheet.create({
  screen: LIST_COLUMN,
  content: {gap: 24, paddingHorizontal: 20, paddingVertical: 32},
  // While a form is being sent: a screen that a field opens would keep it from closing.
  untouchable: {pointerEvents: 'none'},
  buttons: {gap: 12},
});
