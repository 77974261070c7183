/*
 * Puts together the plain-words summary of the policies for the edition that the app runs as.
 * Three small builders give each part its heading, its picture and the texts that editions share,
 * and most editions differ just in what they pass to them. Larkfield writes out its parts itself
 * but reuses the same text objects, so a change to one of those shows there too. Everything is
 * built once, on import, and importers share the resulting arrays and objects, so they must not be
 * changed in place. Markers in double brackets are not filled in here.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { THEME_CONSTANTS } from '@/core/edition'

/** One part of the policies in plain words. Each text may have a heading of its own. */
export interface PolicyPart {
  /**
   * Heading of the whole part, required even where the texts below it have headings of their own.
   */
  heading: string
  picture: string
  texts: { heading?: string, text: string }[]
}

/**
 * The pictures are shared by all editions. THEME_NAME supplies the keys of `byEdition`, so they
 * must be the same values that APP_PORTAL can take.
 */
const { images: { contract_img: contract, locked_folder: folder }, THEME_NAME } = OV_CONSTANTS

/**
 * Closes the terms in every edition. The address is a marker here, and whoever shows the text has
 * to replace it.
 */
const LEAVING = {
  heading: 'If you want to stop using the app',
  text: 'We’d miss you, but would understand. To cancel your account, send an email to [[email]].',
}
/**
 * The age is a marker too, because it isn't known when this module loads.
 */
const AGE = {
  heading: 'You confirm that…',
  text: 'You’re at least [[ageOfConsent]] years old, and you’ll play nice — no viruses or funny stuff, OK?',
}
/**
 * Spread into the terms as three separate texts, in this order. Larkfield puts texts of its own
 * directly before and after them.
 */
const RESPONSIBILITIES = [
  {
    heading: 'Information errors happen.',
    text: 'Your records come from many places, and some may be incomplete, late or wrong. Always check with your doctor before you act on them.',
  },
  {
    heading: 'Password security is your responsibility.',
    text: 'Choose a password that you use nowhere else, and don’t tell it to anyone. If you think somebody knows it, change it right away and write to us.',
  },
  {
    heading: 'Who you choose to share information with is your responsibility.',
    text: 'You should only share with people you trust.',
  },
]
/**
 * Used unless an edition passes its own advice to `terms`. Larkfield names it directly, since it
 * doesn't call that builder.
 */
const ADVICE = {
  heading: 'We do not provide medical advice.',
  text: 'The app helps you keep track of your health. It doesn’t replace your doctor, and it is not for emergencies.',
}

/**
 * The first sentence is the same for each caller, and the text passed in becomes a second
 * paragraph. Neither has a heading.
 */
const lockAndKey = (text: string): PolicyPart => ({
  heading: 'Under Lock and Key', picture: folder,
  texts: [{ text: 'Our number one goal is to keep your data safe.' }, { text }],
})
/**
 * Advice keeps its place after the age, whichever text is passed. `terms()` gives six texts: the
 * age, the advice, three responsibilities and the way to leave.
 */
const terms = (advice = ADVICE): PolicyPart => ({
  heading: 'Understanding Our Terms of Service', picture: contract, texts: [AGE, advice, ...RESPONSIBILITIES, LEAVING],
})
/**
 * Takes bare strings and wraps them as texts without headings, in the order given after the fixed
 * first sentence. `collecting(APPS, YOURS)` therefore gives three texts.
 */
const collecting = (...texts: string[]): PolicyPart => ({
  heading: 'Collect Data from Your Clinical Providers, Health Plans, and Consumer Apps', picture: folder,
  texts: [
    'We help you collect information from your health care providers and health insurers, so it’s all in one place.',
    ...texts,
  ].map((text) => ({ text })),
})

const BEYOND_HIPAA = 'Our security practices go beyond the legal requirements of HIPAA, the law that protects health information. Your data is encrypted when it travels and where it is kept.'
/**
 * The two markers enclose the words that become a link, so they have to stay a pair. Velmont's
 * edition leaves this text out.
 */
const RIGHTS = 'Your right to access this information is guaranteed by HIPAA. You can read more about these rights in our Privacy Policy under [[aTag]]Why We Collect Personal Data[[aTagEnd]].'
const APPS = 'You can also connect the health apps and devices that you use. They send us only what you allow, and you can disconnect them at any time.'
const YOURS = 'Your data is yours. We never sell it, and you decide who sees it.'

/**
 * Serves each edition that has no entry in `byEdition`.
 */
const usual = [lockAndKey(BEYOND_HIPAA), terms(), collecting(RIGHTS, APPS, YOURS)]

/**
 * Partial, so that a lookup may give undefined and the fallback below is type-checked. Each entry
 * keeps three parts in the order of `usual`, because the documents are shown between the second
 * and the last.
 */
const byEdition: Partial<Record<string, PolicyPart[]>> = {
  [THEME_NAME.BROOKHALE]: [
    lockAndKey('Our security practices go beyond HIPAA, the law that protects health information. Your data is encrypted when it travels and where it is kept.'),
    terms(),
    collecting(RIGHTS, APPS, 'Your data is yours. Your employer can’t see it, and you decide who can.'),
  ],
  [THEME_NAME.VELMONT]: [
    lockAndKey(BEYOND_HIPAA),
    terms({
      heading: 'We do not provide medical advice or actively monitor your account.',
      text: 'Nobody watches your account for signs of trouble. In an emergency go to the nearest emergency room or call 911.',
    }),
    collecting(APPS, YOURS),
  ],
  [THEME_NAME.LARKFIELD]: [
    {
      heading: 'Under Lock and Key', picture: folder,
      texts: [
        { text: 'Larkfield offers you this app, and Orvia runs it for Larkfield. Both keep your information safe.' },
        { text: 'Larkfield’s HIPAA Notice of Privacy Practices says how your health plan uses your medical information and what your rights are.' },
        { text: 'The app gathers information from your health plan, from the doctors you connect and from what you enter yourself.' },
        { text: 'It is encrypted when it travels and where it is kept, and it is never sold.' },
      ],
    },
    {
      heading: 'Understanding Our Terms of Service', picture: contract,
      texts: [
        { text: 'To use the app you accept two sets of terms: those of Larkfield and those of Orvia. This is what they come down to.' },
        AGE, ADVICE,
        {
          heading: 'Confirm data accuracy',
          text: 'Look at the records that arrive in the app, and tell your doctor or your health plan when something is wrong.',
        },
        ...RESPONSIBILITIES,
        {
          heading: 'Limits on legal remedies.',
          text: 'The terms limit what you can claim from us, and disagreements are settled by an arbitrator, not by a court. You have 30 days to opt out of that.',
        },
        LEAVING,
      ],
    },
    {
      heading: 'Understanding Orvia’s Privacy Policy', picture: folder,
      texts: [
        { heading: 'You have a right to your records.', text: 'HIPAA, the law that protects health information, lets you see and copy what your doctors and your health plan keep about you.' },
        { heading: 'We help you use that right.', text: 'When you connect a doctor or a health plan, we ask for your records on your behalf.' },
        { heading: 'The data is yours.', text: 'We keep it for you, and we never sell it.' },
        { heading: 'Sharing is your choice.', text: 'You choose which family and friends can see your records, and you can change your mind.' },
        { heading: 'We protect your privacy.', text: 'Your data is encrypted when it travels and where it is kept, and few of our people can reach it.' },
      ],
    },
  ],
}

/** The first, the second and the fourth part. The documents themselves are the third. */
export const policyParts = byEdition[THEME_CONSTANTS.APP_PORTAL] ?? usual
