import {hostedPicture, page} from './links'

// Default texts of screens and dialogs. Screens read them from the configuration, because the remote one can override them.

export const errorMessages = {
  signin_default: 'Something went wrong',
  signup_default: 'Something went wrong',
  signin_invalid: 'Login Unsuccessful. Incorrect username and/or password.',
  signup_invalid: 'Sorry, unable to create an account. Please try again.',
  signup_invalid_name: 'Enter your name',
  placeholder_email: 'Enter your email address',
  placeholder_password: 'Enter your password',
  placeholder_signup_email: 'Enter an email address',
  placeholder_signup_password: 'Enter a password',
  invalid_email_format: 'Enter a valid email address',
  invalid_password_format: 'Your password must be at least 8 characters in length and include uppercase, lowercase, numerical and non-alphanumeric characters.',
  chromecast_connect_failed: 'Failed to connect to the Chromecast receiver, please try again',
  signup_validation_error: 'Sorry, a validation error has occured',
  show_no_full_episodes_found: 'In the meantime, tap the Extras tab for trailers and bonus episodes.',
  show_episode_fetch_failed: 'We’re having technical difficulties loading these episodes. Please try again later.',
  show_no_episodes_found: 'No episodes found',
  show_episodes_coming_soon: 'Episodes coming soon',
  show_change_sort_filter: 'The sort/filter option selected may hide episodes, try selecting another sort/filter option.',
  show_other_seasons_available: 'In the meantime, tap the button below for other seasons.',
}

// "{provider}" is replaced with the name of the sign-in provider.
const thirdParty = {
  providers: {googleDisplayName: 'Google', amazonDisplayName: 'Amazon', appleDisplayName: 'Apple'},
  connectedToAnotherAccountText: 'This {provider} account is linked to another Brimola account.',
  emailConfirmHeader: 'Almost there!',
  emailConfirmBody: 'Please confirm your email to get started.',
  emailConfirmLegal: 'By selecting "Create Account", you agree to the',
  emailConfirmLegalInstructions:
    ', and agree to receive content and promotional communications from Brimola. You can make changes to this at any time by visiting',
  existingAccountHeader: 'Existing Account Found',
  existingAccountBody: 'There is an existing account with the email:',
  existingAccountLink: 'To link your {provider} account, please enter your Brimola password.',
  existingAccountLink_affirmative: 'Link Accounts',
  existingAccountLink_affirmative_accessibility_hint: 'Links your third party account to your Brimola account',
  existingAccountLink_negative: 'Back To Log In',
  existingAccountLink_negative_accessibility_hint: 'Navigate to Return to Log In screen',
  existingAccountLink_disabled: 'This is for new customers only. Please continue by logging in with your email',
  existingAccountLink_body_sub: 'If you prefer not to link these accounts, please go back and log in using another method.',
  returnToLogInHeader: 'Linked Account Found',
  returnToLogInBody: 'Your Brimola account has been linked already. To continue, please log in with {provider} or your email.',
  returnToLogIn_affirmative: 'Go Back To Log In',
  returnToLogIn_affirmative_accessibility_hint: 'Navigate to Log In Screen',
  returnToLogIn_negative: 'Use Another Account',
  returnToLogIn_negative_accessibility_hint: 'Navigate to Third Party Landing Screen',
  accountLinkSuccessHeader: 'Accounts Linked!',
  accountLinkSuccessButton: 'Start Listening',
  accountLinkSuccessButton_accessibility_hint: 'Navigate to Home screen',
  accountLinkSuccessText: 'Your {provider} ID can now be used to log in to Brimola.',
  loggedInSuccessHeader: 'Logged In',
  loggedInSuccessBody: 'Successfully logged in with: ',
  loggedInSuccessContinueButton: 'Continue',
  loggedInSuccessContinueButton_accessibility_hint: 'Navigate to Onboarding Screen',
  loggedInLinkButton: 'Link Existing Brimola Account',
  loggedInLinkButton_accessibility_hint: 'Navigate to Link Brimola Account screen',
  loggedInOr: 'Or',
  linkBrimolaHeader: 'Link Brimola Account',
  linkBrimolaBody: 'Make it easier to log in by linking your {provider} and Brimola accounts. You only need to do this once.',
  linkBrimolaLogIn: 'Log In',
  linkBrimolaLogIn_accessibility_hint: 'Links your third party account to your Brimola account.',
  linkBrimolaForgotPassword: 'Forgot Password?',
  linkBrimolaForgotPassword_accessibility_hint: 'Navigates to password recovery.',
  loading: 'Authenticating with {provider}.\nPlease wait a moment.',
  loadingAuthenticationFailed: 'Authentication Failed',
  loadingAuthenticationFailedMessage: "We weren't able to validate your details with {provider}.",
  loadingAuthenticationFailedRetryMessage: "We weren't able to validate your details with {provider}. Please try again",
  loadingTryAgain: 'Try Again',
  loadingTryAgain_accessibility_hint: 'Try to authenticate with your third party account.',
  loadingReturnLogIn: 'Return to Log In',
  loadingReturnLogIn_accessibility_hint: 'Navigate back to Log In screen.',
  linkBrimolaSettingsText:
    'Link your Brimola and third-party accounts for more convenience when logging in. Once you complete the linking process, you will be able to log in using the linked third-party.',
  linkConfirmModalBody: 'This will allow you to log in to Brimola using your {provider} account.',
  linkConfirmModalHeader: 'Link {provider} Account?',
  unlinkConfirmModalHeader: 'Unlink {provider} Account?',
  unlinkConfirmModalBody: 'You will no longer be able to log into Brimola using your {provider} account.',
}

export const onboarding = {
  gender_options: [
    {label: 'Female', value: 'female'},
    {label: 'Male', value: 'male'},
    {label: 'Non-Binary', value: 'nonBinary'},
    {label: 'Other', value: 'other'},
    {label: "I'd Rather Not Say", value: 'noResponse'},
  ],
  third_party_landing_screen_background_image: hostedPicture('app/welcome.png'),
  optional_field_display: {birthDate: true, gender: true, phoneNumber: true},
  optional_screen_display: false,
  explore_the_app: 'Learn More',
  explore_the_app_accessibility_hint: 'Learn More',
  explore_the_app_show_to_everyone: false,
  signin_options: "Let's Go!",
  signin_options_accessibility_hint: 'Navigates to the sign in options screen',
  welcome_body: 'Discover hit podcasts like <b>The Long Ferry</b>, <b>Morning Ledger</b> and <b>Otter and Owl</b>.',
  welcome_body_upsell: 'Tired of listening with ads?\nJoin Brimola+ for ad-free listening, early access and exclusive episodes.',
  signin_options_continue: 'Continue',
  signin_options_continue_accessibility_hint: 'Navigates to the sign up screen',
  signin_options_welcome_text: 'It all starts here.',
  signin_options_call_to_action_text: 'Create a free account or log in.',
  token_expiry_message: 'Welcome back! Your session ended, please log in.',
  third_party: thirdParty,
}

export const deleteAccount = {
  body_top: "We're sorry to see you go!",
  body_bottom:
    'Deleting your account will permanently remove all of your data including your downloaded episodes and listening history. This cannot be reversed.',
  confirm_modal_title: 'Are you sure?',
  confirm_modal_body:
    'By tapping delete my account, we will initiate a deletion of your account. Your account will be deleted in the next 5 - 10 business days.',
  submitted_modal_title: "We'll miss you!",
  submitted_modal_body: 'Your account deletion request has been submitted. Your account will be deleted in the next 5 - 10 business days.',
  error_modal_title: 'Submission Error',
  error_modal_body: `We encountered an error submitting your request. Please try again. If you need help, please head over to ${page('support')}.`,
}

// HTML
const adConsentLegalNotice = [
  '<b>Cross-context behavioral ads</b><br><br>Some of the ads in our podcasts are chosen with the help of information about your activity across the apps, websites and services of different businesses. Depending on the state you live in, the law may give you the right to opt out of such advertising. You can use that right here at any time, and you do not need an account to do so.',
  '<b>Interest-based ads</b><br><br>We may also choose ads by what we know of your interests, for example the shows you listen to in this app. When you opt out, podcasts still carry ads, and Brimola continues to provide them, but they are no longer chosen by your interests and may be less relevant to you.',
  'Your choice applies to ads that Brimola provides. It does not change the cookies, local storage or similar technologies of other apps, websites and services, which have choices of their own.',
  'We remember your choice with cookies or local storage on this device. When you are signed in we also keep it with your account, so that it applies wherever you use Brimola with that account. If you are not signed in, or clear the storage of this device, please submit your choice again.',
  `Many advertising companies take part in programs that let you opt out of interest-based advertising from all of their members at once. To learn more, visit the opt-out pages of the <a href="${page('digital-advertising-alliance')}">Digital Advertising Alliance</a> and of the <a href="${page('network-advertising-initiative')}">Network Advertising Initiative</a>.`,
].join('<br><br>')

export const adConsent = {
  title: 'Your Ads Privacy Choices',
  section_1_body:
    'To promote products, services, and features that might interest you, we may include cross-context behavioral ads and/or interest-based ads in podcasts.',
  optInOutBlock_title: 'Submit Your Preference',
  optInOutBlock_button_1: 'Include Interest-based ads & cross-context behavioral ads provided by Brimola',
  optInOutBlock_button_2: 'Do not include Interest-based ads & cross-context behavioral ads provided by Brimola',
  optInOutBlock_submit_button: 'Submit',
  section_2_title: 'Legal',
  section_2_body: adConsentLegalNotice,
  feedback_message: 'Your ad preferences have been updated.',
}

export const cookieConsent = {
  button_text: 'Privacy Preferences',
}

export const atmosWarningModal = {
  title_cellular: 'Tip: Save Cell Data',
  body_cellular:
    'Episodes in Dolby Atmos can be larger than the regular stereo version, averaging about 240MB per 30 minute episode. If you would like to conserve your cellular data, you can switch to the regular stereo version by going to Settings and disabling the “Play in Dolby Atmos” option.',
}

export const atmosInfoModal = {
  subtitle: 'Immersive audio that puts you inside the story',
  section_1_header: 'What is Dolby Atmos?',
  section_1_text:
    'Dolby Atmos is an audio format that offers a multi-dimensional audio experience adding space, clarity, and depth that is not achievable with traditional stereo audio. Content in Dolby Atmos is available exclusively to Brimola+ subscribers using the Brimola app on iOS devices.',
  section_2_header: 'How to Listen?',
  section_2_step_1: `Connect a pair of supported headphones to your iOS device, such as AirPods Pro, AirPods Max, or AirPods (3rd gen). Our web site lists <a href="${page('dolby-atmos')}">all supported headphones</a>.`,
  section_2_step_2: 'Search “Dolby Atmos” in the search tab, or keep an eye out for shows and episodes with the Dolby Atmos badge.',
  section_2_step_3: 'Hit play and enjoy the immersive audio experience.',
}

export const restrictedBatteryModal = {
  title: 'Tip: Playback with Restricted Battery',
  body: 'When the Brimola app’s battery usage is set to restricted, playback will pause after some time to conserve battery. If you would like to listen uninterrupted, in your device’s battery settings, set the Brimola app’s battery usage to Optimized or Unrestricted.',
}

export const videoWifiOnlyModal = {
  title: 'Stream using mobile data?',
  body: 'To watch this episode, go to <b>Settings</b> and allow Streaming using mobile data',
  button_1: 'Go To Settings',
  button_2: 'Play Audio Instead',
}

export const videoFirstDownloadModal = {
  title: 'Download Audio Only?',
  body: 'Save memory by choosing to download audio only in <b>Settings</b>',
  button_1: 'Go To Settings',
  button_2: 'Download Video',
}

export const audioOnlyDownloadModal = {
  title: 'Download Audio Only',
  section_1_text: 'When this option is toggled on, only the audio from episodes with video will be downloaded.',
  section_2_text: 'When toggled off, the video will be downloaded.',
}

export const videoGoOnlineModal = {
  title: "You're Offline.",
  body: 'Connect to the internet to stream the video.',
  button_1: 'Close',
}

export const androidAuto = {
  modal_title: 'Enjoy Brimola on Android Auto',
  modal_body: "To get started, select <b>Android Settings</b> and grant Brimola permission to 'Display over other apps' or 'Draw over other apps'.",
  modal_settings: 'Android Settings',
  modal_remind: 'Remind Me Later',
  modal_learn_more: 'Learn More',
  modal_link: page('support/android-auto'),
}

export const carplay = {
  filter_no_episodes_found: 'No episodes found',
  filter_no_episodes_found_details: 'The sort/filter option selected may hide episodes, try selecting another sort/filter option.',
  loadMore: 'View More',
  loadPrevious: 'View Previous',
}

export const promoBadge = {
  exclusive: 'Exclusive Show',
  exclusive_seasons: 'Exclusive Episodes',
  exclusive_bonus_episodes: 'Bonus Exclusives',
  exclusive_early_access: 'New Episodes First',
}

// "{link}" is replaced with the privacy link.
export const alexa = {
  link_screen: {
    header: 'Link Brimola to Alexa',
    sub_header: 'You agree that Alexa will be able to:',
    data_header: 'View Your Brimola Account Data',
    data_body: 'The type of Brimola subscription you have, your preferred language, parental control preference, name and email address.',
    activity_header: 'View Your Activity on Brimola',
    activity_body: 'Alexa will be able to view what you have saved to My Library, Downloads, My Listening Stats and your playback history.',
    actions_header: 'Take Actions in Brimola on Your Behalf',
    actions_body: 'Stream and control Brimola on your connected devices.',
    legal: 'For more information about how Brimola can use your personal data, see the {link}',
    privacy_link: 'Brimola Privacy Policy.',
    confirm_button: 'agree - link accounts',
    cancel_button: 'cancel',
    confirm_accessibility_hint: 'Link your Brimola and Alexa accounts',
    cancel_accessibility_hint: 'Do not link your Brimola and Alexa accounts',
  },
  loading_screen: {
    loading_line_1: 'Linking Alexa.',
    loading_line_2: 'Please wait a moment.',
  },
}
