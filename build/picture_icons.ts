// The icon that each picture is drawn from and, for some, where the app shows
// it. Company marks, banners and pictures without an icon are files in `public`.
export const pictureIcons: Record<string, string> = {
  'images/touch-id-disable.svg': 'fingerprint-simple',
  'images/face-id.svg': 'scan-smiley', // head of the dialog that turns Face ID on or off
  'images/face-id-disable.svg': 'scan',
  'images/create-account.svg': 'user-plus',
  'images/lock.svg': 'lock-key', // notes about safe sign-in
  'images/lock-icon.svg': 'lock-key', // on badges that are not earned yet
  'images/pin-lock.svg': 'password',
  'images/privacy-security-image.svg': 'shield-check',
  'images/terms_header.svg': 'scroll',
  'images/account_management_user.svg': 'user-gear', // handing an account over to a child
  'images/account_management_success.svg': 'seal-check', // a notice has been sent or a care need is complete
  'images/browser.svg': 'browser', // page for browsers that are not supported
  'images/chrome.svg': 'google-chrome-logo',
  'images/ms-edge.svg': 'browsers',
  'images/firefox.svg': 'globe',
  'images/apple_store_logo.svg': 'app-store-logo',
  'images/google_play_store_badge.svg': 'google-play-logo',
  'images/tidra_logo.svg': 'hospital',
  'images/corwen_dashboard_widget.svg': 'squares-four',
  'images/corwen_orvia_trophy.svg': 'trophy', // rewards of the Corwen wellness program
  'images/member.svg': 'user-circle', // members without a photograph
  'images/member_pic.svg': 'user', // members in lists
  'images/user_img.svg': 'user-square', // the signed-in member
  'images/patient.svg': 'person',
  'images/covid/patient-with-mask.svg': 'face-mask', // results of the COVID-19 symptom checker
  'images/profile_image_placeholder.svg': 'user-circle-dashed',
  'images/null-profile-image.svg': 'user-rectangle',
  'images/family_member_delete.svg': 'user-minus',
  'images/my_doctor/lady-doctor.svg': 'user-circle-plus',
  'images/my_doctor/doctor.svg': 'stethoscope',
  'images/my_doctor/doctor-alpha.svg': 'stethoscope', // what members can do with their providers
  'images/my_doctor/doctor-blue-bg.svg': 'magnifying-glass', // provider filters and an empty care team
  'images/my_doctor/doctor-group.svg': 'users-three',
  'images/my_doctor/add_new_doctor.svg': 'plus-circle', // adding one more medicine after the last
  'images/my_doctor/doctor_filter.svg': 'sliders-horizontal',
  'images/health_record.svg': 'clipboard-text',
  'images/medical-record.svg': 'file-text',
  'images/authorize_release.svg': 'signature',
  'images/lab-logo.svg': 'flask',
  'images/lab-panel.svg': 'test-tube', // lab connections that are not ready yet
  'images/labs_null.svg': 'test-tube',
  'images/labscorp_new.svg': 'microscope', // choice of a lab to connect
  'images/quest_diagnostics.svg': 'flask', // choice of a lab to connect
  'images/immunizations.svg': 'syringe', // COVID-19 vaccine doses and the vaccine tracker
  'images/allergies-icon.svg': 'flower',
  'images/folder.svg': 'folder', // medical documents
  'images/locked_folder.svg': 'folder-lock', // privacy notices, and health information that is not connected yet
  'images/pdf_icon.svg': 'file-pdf',
  'images/contract.svg': 'file-text', // new terms of service, and the way to the medicine cabinet
  'images/apple_health_permissions_image.svg': 'toggle-right',
  'images/apple_health_wait_image.svg': 'hourglass-medium',
  'images/apple_health_remove_image.svg': 'heart-break',
  'images/medicine/pill-image2.svg': 'pill', // medicines without a photograph in price lists
  'images/medicine/pharmaceutical_placeholder.svg': 'pill',
  'images/medicine/null-prescription.svg': 'prescription',
  'images/medicine/null-pill-bottle.svg': 'jar-label',
  'images/medicine/medication-image.svg': 'pill',
  'images/medicine/medication_select.svg': 'camera', // adding photographs of a medicine
  'images/medicine/medication-search.svg': 'magnifying-glass',
  'images/medicine/medication-insurance.svg': 'shield-plus',
  'images/medicine/medicines-main.svg': 'first-aid-kit', // welcome to the medicine cabinet
  'images/medicine/medicines-search.svg': 'list-magnifying-glass', // reviewing medicines that were found
  'images/medicine/medicines-reminder.svg': 'bell-ringing',
  'images/medicine/medicine-banner.svg': 'storefront', // empty list of pharmacies
  'images/medicine/banner-image-medications.svg': 'pill',
  'images/medicine/connect-medication.svg': 'plugs-connected',
  'images/medicine/capsule.svg': 'pill',
  'images/medicine/capsule-null.svg': 'pill',
  'images/medicine/current_pharmacy.svg': 'seal-check',
  'images/ambulance.svg': 'ambulance',
  'images/my_doctor/care-team.svg': 'users-three', // finding a provider for the care team
  'images/my_doctor/care-provider.svg': 'user-circle-plus', // the ways to get care
  'images/my_doctor/care-telemedicine.svg': 'video-camera',
  'images/national-urgent-care-seal.svg': 'certificate',
  'images/static/static.svg': 'headset', // telemedicine partners without a mark of their own
  'images/vaccine.svg': 'syringe', // which vaccine the first dose was
  'images/covid/covid-banner.svg': 'virus',
  'images/covid/flu-shot-exam-room.svg': 'bandaids', // vaccine tracker on the dashboard
  'images/calendar_img.svg': 'calendar-dots', // appointment lists and notices about appointments
  'images/calendar.svg': 'calendar-blank',
  'images/calendar-blue-clock.svg': 'calendar-check', // times that are booked
  'images/hourglass.svg': 'hourglass-medium', // notice before an idle member is signed out
  'images/journey_path.svg': 'path',
  'images/journey_marker.svg': 'map-pin',
  'images/journey_path_level_1.svg': 'number-circle-one',
  'images/journey_path_level_2.svg': 'number-circle-two',
  'images/journey_path_level_3.svg': 'number-circle-three',
  'images/journey_path_level_4.svg': 'number-circle-four',
  'images/journey_path_level_5.svg': 'number-circle-five',
  'images/sample_badge.svg': 'medal',
  'images/challanage-complete-img.svg': 'flag-checkered',
  'images/complete_challenge.svg': 'list-checks', // the way to the reminders after adding a medicine
  'images/toast_challenge.svg': 'flag-pennant',
  'images/stars-img.svg': 'star', // rewards, and the sample place of the wayfinding pages
  'images/trophy-in-hand.svg': 'trophy', // the first to-do is done
  'images/trophy-in-circle.svg': 'trophy', // the first challenge is done
  'images/achivement.svg': 'medal', // badges that have no picture, in notices and details
  'images/reward_price.svg': 'coins', // no points earned yet
  'images/thumbs-up.svg': 'thumbs-up', // something has worked
  'images/health-insurance.svg': 'umbrella', // giving insurance details for a visit
  'images/insurance.svg': 'identification-card', // the to-do of viewing or connecting insurance is done
  'images/add-insurance.svg': 'plugs-connected', // connecting insurance or medical records
  'images/digital-wallet.svg': 'cardholder',
  'images/digital-wallet-explainer.svg': 'cardholder',
  'images/kinfold.svg': 'users-three',
  'images/kf-intro.svg': 'users-four', // introduction to Kinfold on the phone
  'images/kf-intro-desktop.svg': 'users-four',
  'images/one-stop-shop.svg': 'storefront', // application overview, page 1
  'images/personalized-healthcare.svg': 'heartbeat', // application overview, page 2
  'images/health-takes-village.svg': 'users-three', // application overview, page 3
  'images/save-money-hassle.svg': 'piggy-bank', // application overview, page 4
  'images/slider-image1.svg': 'hospital', // picture row of the sample place in wayfinding
  'images/slider-image2.svg': 'first-aid-kit',
  'images/menu-explore.svg': 'squares-four',
  'images/manage-health.svg': 'magnifying-glass', // no care options were found
  'images/health-journey.svg': 'path',
  'images/todo-list.svg': 'list-checks', // no to-dos and no notifications
  'images/todo-list-bg.svg': 'list-checks',
  'images/support.svg': 'lifebuoy',
  'images/support_state.svg': 'chats-circle', // communication preferences, surveys and care-need questions
  'images/support-chat.svg': 'chat-circle-dots', // reaching support during registration
  'images/portal_welcome.svg': 'hand-waving',
  'images/portal_chat.svg': 'chats-circle',
  'images/portal_login.svg': 'sign-in', // registration without an access code
  'images/connected_portal.svg': 'plugs-connected', // questions while connecting a portal
  'images/waiting_state.svg': 'armchair', // medical records are on their way
  'images/tea-cup.svg': 'coffee', // nothing to do now, as while a plan is being connected
  'images/dashboard.svg': 'house',
  'images/donation-alpha.svg': 'hand-heart',
  'images/not_found_image.svg': 'map-trifold',
  'images/server_error_image.svg': 'plugs',
  'images/lifeworks.svg': 'hand-heart', // introduction to the counselling service
  'images/buildings.svg': 'buildings', // urgent care bookings and places without a photograph
  'images/track.svg': 'path', // route preview in wayfinding
  'images/transportation.svg': 'bus',
  'images/map-pointer.svg': 'map-pin',
  'images/map-and-location.svg': 'map-pin-area', // asking whether the member has seen a provider
  'images/select_map_location_logo.svg': 'map-trifold', // choosing one of several addresses
  'images/compass.svg': 'compass', // explanation of the main menu
  'images/arrow.svg': 'arrow-right',
  'images/grabber.svg': 'dots-six-vertical',
  'images/watch.svg': 'watch', // no readings of a device yet
  'images/alert-mark.svg': 'warning', // notices in pages
  'images/alert.svg': 'warning', // head of warnings and error messages
  'images/alert-secondary.svg': 'bell-ringing', // a child may now manage their own account
  'images/alert-icon.svg': 'warning-diamond', // changing the current pharmacy
  'images/small-alert.svg': 'warning-circle', // head of dialogs about care and appointments
  'images/information.svg': 'info', // the way to the vaccine tracker
  'images/information-icon.svg': 'info', // connecting the patient portal
  'images/help.svg': 'lifebuoy',
  'images/bell.svg': 'bell',
  'images/check_icon.svg': 'check-circle',
  'images/plus-indicator.svg': 'plus-circle',
  'images/search.svg': 'magnifying-glass',
  'images/magnifing-glass.svg': 'magnifying-glass', // search without results
  'images/speech-bubble.svg': 'chat-circle',
  'images/share.svg': 'share-network',
  'images/link.svg': 'link',
  'images/mail.svg': 'envelope-simple', // a message has been sent
  'images/two-tone-heart.svg': 'heart-half', // health topics
  'images/heart-with-hands.svg': 'hand-heart', // care needs, in the introduction to the health summary
  'images/web-design.svg': 'layout', // pages under construction
  'images/take-photo.svg': 'camera', // how to photograph a card
  'images/credit-card.svg': 'credit-card',
  'images/group-exercise.svg': 'person-simple-tai-chi', // referral program on the dashboard
  'images/my-chart-banner.svg': 'plugs-connected', // connecting the patient portal from the dashboard
  'images/wellness_program_explainer.svg': 'flower-lotus',
  'images/health_journey_explainer.svg': 'path',
  'images/connected_health_explainer.svg': 'watch',
  'images/clinical_summary_explainer.svg': 'clipboard-text',
  'images/health_timeline_explainer.svg': 'clock-counter-clockwise',
  'images/labs_explainer.svg': 'flask',
  'images/waterbottle/default.svg': 'drop',
  'images/thermometer/default.svg': 'thermometer',
  'images/rewards_system/Badges/badge.svg': 'medal',
  'themes/default/assets/images/marketplace-icon.svg': 'storefront',
}
