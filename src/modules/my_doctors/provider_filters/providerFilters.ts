/*
 * Turns a provider search into the state behind its filters, and that state back into a search.
 * The ids, names and flags in `form` are matched with the offered choices once, when the filters
 * are built; after that, dialogs and fields change only the returned `vm`. A dialog stores its
 * result there and then calls `applied` or `changed`, which run `apply` if the filters stand
 * beside the results. `write` lays the selections over the original search, while `reset` starts
 * from a nearly empty one. Neither changes `form`, so callers have to use what they return.
 */
import { computed, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { isSameId } from '@/core/isSameId'
import { latest } from '@/core/latest'
import { Orvia } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import { asListed, searchable } from '@/core/texts/contains'
import { shownDay } from '@/core/texts/days'
import { isCalled } from '@/core/texts/isCalled'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import type { InsuranceSelection } from '@/shared/add_insurance/insuranceSelection'
import type { ListFilter } from '@/shared/filters/list/listFilter'
import type { LocationSelection } from '@/shared/filters/location/locationSelection'
import { typedPlace } from '@/shared/filters/location/searchPosition'
import type { Choice, StateOption } from '@/shared/records/choice'
import type { ProviderFilterChoices, Speciality } from '@/shared/records/providerRecords'
import { careModes, urgencyIn } from '../find_a_doctor/searchForm'
import type { SearchForm } from '../find_a_doctor/searchForm'
import { isForOther, nameOfMember } from '../find_a_doctor/searchVisitor'
import { filterEvents } from './filterEvents'

const {
  commonInsuranceFilterOptions: { SELF_PAY }, ISO_DATE_FORMAT, LOCATION_CONSTANTS: { CITY_STATE_ID, ZIPCODE_ID }, mainMenuKeys,
  SOMEONE_ELSE, SORT_OPTIONS, templateUrls,
} = OV_CONSTANTS

export interface ProviderFilterInputs {
  /** Missing if the lists failed to load. Filters that were chosen earlier then stay. */
  choices?: ProviderFilterChoices
  /**
   * May still be loading. Only the insurance dialog waits for it, so the other filters can be used
   * meanwhile.
   */
  insurances: InsuranceSelection[] | Promise<InsuranceSelection[]>
  states: StateOption[]
  /** Filters that the client has switched on. */
  filterList: Record<string, boolean>
  /**
   * A distance of the search that isn't among these is kept as it is.
   */
  radiusChoices: readonly Choice[]
  /**
   * The first one is the default after a reset. A kind of place that isn't among these is dropped
   * from the search, and its city or ZIP code with it.
   */
  locationChoices: readonly Choice[]
  /** Before the first search, a place is required and filters aren't tracked. */
  isBeforeSearch?: boolean
  /** Specialities of the last results, if the search returns them. */
  specialityNames?: string[]
  /**
   * Whether the service answers the search instead of the platform. It decides whether
   * specialities are matched by name or by id, and which filters are offered in which order.
   */
  usesService: boolean
  /**
   * A search among the member's own providers has no default distance.
   */
  isMyProviders: boolean
  /** The member's age doesn't limit the results. */
  isForAnyAge?: boolean
  clientDistance?: number
}

/**
 * Specialities from the service's results may have a name but no `id`. `isProgram` tells programs
 * from specialities, as both share one list and their ids may coincide.
 */
interface Filter { id?: number | string, name: string, isProgram?: boolean, checked?: boolean }
type ListKey = 'categories' | 'facilities' | 'conditions' | 'treatments' | 'in_person_or_virtual' | 'gender' | 'languages' | 'specialities'
export const OLDEST = 125
/**
 * No age at all is valid, since that is how the limit is removed. 0 and 125 pass, while -1, 126
 * and 4.5 don't.
 */
const isAge = (age?: number | null) => age == null || (Number.isInteger(age) && age >= 0 && age <= OLDEST)
/**
 * Only the first stored id of these lists is read. Categories join them beside the results, where
 * `openList` decides it.
 */
const SINGLE: ListKey[] = ['conditions', 'treatments', 'gender']
type TileKey = ListKey | 'sort_by' | 'availability' | 'visit_for' | 'location' | 'insurances'
/**
 * Used with the service and in Velmont, except beside the results of the platform's own search.
 * The other orders lack `sort_by` and `visit_for`, which need the service anyway.
 */
const ORDER: TileKey[] = [
  'sort_by', 'availability', 'visit_for', 'location', 'categories', 'facilities', 'conditions', 'treatments', 'in_person_or_virtual',
  'insurances', 'gender', 'languages', 'specialities',
]
/** Order of filters for the platform's own search, except in Velmont. */
const PLAIN_ORDER: TileKey[] = [
  'location', 'categories', 'facilities', 'conditions', 'treatments', 'languages', 'gender', 'in_person_or_virtual', 'specialities',
  'availability', 'insurances',
]
/** Order beside the results of the platform's own search. */
const PANEL_ORDER: TileKey[] = [
  'location', 'categories', 'facilities', 'conditions', 'treatments', 'languages', 'specialities', 'gender', 'in_person_or_virtual',
  'availability', 'insurances',
]

/** Whether any word of the name begins with the text. */
export function startsWith(name: string, text: string): boolean {
  const typed = searchable(asListed(text)).trim()
  // The separators are captured, so they stay among the parts and joining restores the rest of the
  // name. "ear, nose and throat" is thus compared from "nose and throat" on as well, and "nose
  // and" finds it. An empty text matches every name.
  return searchable(name).split(/([ (,])/).some((_, at, words) => words.slice(at).join('').startsWith(typed))
}

/** The filters of a search. `write` returns the search with the chosen filters. Beside the results, `apply` runs after each choice. */
export function providerFilters(inputs: ProviderFilterInputs, form: SearchForm, apply?: () => void) {
  const { appStorage, commonFilterUtils, commonUtils, doctorFactory, doctorsService, mixPanelService, modalService } = Orvia.services
  // Missing choices become empty lists for display only. `write` looks at `inputs.choices` itself
  // to tell lists that failed to load from lists where nothing is ticked.
  const { choices = {}, isBeforeSearch, isMyProviders, radiusChoices, usesService } = inputs
  /** Filters in use show even if the client has switched them off, so that members can remove them. */
  const filterList: ProviderFilterInputs['filterList'] = {
    ...inputs.filterList,
    ...form.availability && { availability: true }, ...(form.self_pay || form.insurances?.length) && { insurance: true },
    ...form.accepting_new_patients && { accepting_new_patients: true }, ...form.covid_testing_location && { covid_testing_location: true },
  }
  const member = appStorage.get<UserInfo>('user_info') ?? {}
  // Paying oneself is a flag in the search but an entry among the insurances here, so that it can
  // be shown and removed like one. `write` turns it back into the flag.
  const selfPay = { id: SELF_PAY, insurance_payor: translate("I'll self pay or file a claim"), insurance_plan: translate("I'll self pay or file a claim") }
  /** The platform's own search has a form of its own, but not beside the results. */
  const isOwnForm = !usesService && !apply
  const events = filterEvents({
    isOwnForm, isPanel: !!apply, isForCare: careModes.some((mode) => form[mode]), isUrgent: !!(form.isUrgentCare || form.isEmergencyCare),
  })
  // Event names may be empty where nothing is to be told, so callers pass them on without
  // checking.
  const track = (event: string) => { if (!isBeforeSearch) mixPanelService.trackEvent(event) }
  const changed = () => apply?.()

  const programs = (choices.programs ?? []).map((one): Filter => ({ ...one, isProgram: true }))
  const known = doctorsService.specialities ?? []
  // Parts of specialities aren't offered in the list. They are needed to find a chosen one by its
  // id, and join the list only if they were chosen.
  const parts = known.flatMap(({ sub_specialities }: Speciality) => recordsOf(sub_specialities))
  // Offer the specialities of the last results, except beside the results, where the list would change with every search.
  const offered: Filter[] = usesService && inputs.specialityNames && !apply ? inputs.specialityNames.map((name) => ({ name })) : known
  // The result follows the order of the list, not that of the ids. Anything but an array of ids
  // selects nothing, and ids that aren't in the list are dropped.
  const among = (list: Filter[], ids: unknown) =>
    list.filter(({ id }) => Array.isArray(ids) && ids.some((one) => isSameId(one, id)))
  // A single string names the kind of care or the text of the search box, whereas `write` stores
  // chosen specialities as an array. The type is the only thing that tells them apart.
  const isCareNamed = typeof form.specialityName === 'string'
  /** The service knows specialities by name only. */
  const chosenBefore: Filter[] = !usesService ? among([...known, ...parts], form.specialities) : [form.specialityName ?? []].flat()
    .flatMap((name) => offered.find((one) => one.name === name) ?? (isCareNamed ? [] : { name }))
  /** Chosen specialities stay in the list, even if no result has them. */
  const specialities = [...new Set([...offered, ...chosenBefore])]
  // The search keeps these as the flags `isPCP` and `isFavorite`. With the service the list is
  // empty, but the flags are still read into the selection, so `write` doesn't lose them.
  const categories: Filter[] = [{ id: 'pcp', name: translate('PCP') }, { id: 'favorite', name: translate('Favorite') }]
  // A list without entries has no tile. `dialog` is the heading of the dialog where it differs
  // from the title of the tile.
  const lists: Record<ListKey, { title: string, dialog?: string, list: Filter[] }> = {
    categories: { title: translate('Filter by Categories'), list: usesService ? [] : categories },
    facilities: { title: translate('Facility'), list: choices.facilities ?? [] },
    conditions: { title: translate('Condition'), list: choices.conditions ?? [] },
    treatments: { title: translate('Treatment'), list: choices.treatments ?? [] },
    in_person_or_virtual: { title: translate('In Person or Virtual'), dialog: translate('Visit Type'), list: choices.in_person_or_virtual ?? [] },
    gender: { title: translate('Gender'), list: (choices.gender ?? []).map((one) => ({ ...one, name: translate(one.name) })) },
    languages: {
      title: translate(isOwnForm ? 'Languages Spoken' : 'Languages spoken'), dialog: isOwnForm ? translate('Language') : undefined,
      list: choices.languages ?? [],
    },
    specialities: {
      title: translate(programs.length ? 'Program/Specialty' : 'Specialty'),
      // Velmont only, with the service: members search for a speciality by text, so there is no list.
      list: usesService && isVelmont() && !programs.length ? []
        : [...[...specialities].sort((a, b) => a.name.localeCompare(b.name)), ...programs],
    },
  }
  // Sorting by availability is offered only together with the filter for it. Options without a
  // sorting choice drop out.
  const sortings = [SORT_OPTIONS.RELEVANCE, SORT_OPTIONS.DISTANCE, ...filterList.availability ? [SORT_OPTIONS.AVAILABILITY] : []]
    .flatMap((option) => commonFilterUtils.getSortingChoice(option) ?? [])

  // `reset` also relies on this: where nobody can say whom the visit is for, another patient isn't
  // carried over.
  const offersVisitFor = usesService && !!Orvia.rootScope.SCHEDULING_FOR_OTHER && !form.isEmergencyCare
  const isOffered: Partial<Record<TileKey, boolean>> = {
    sort_by: usesService, availability: filterList.availability, visit_for: offersVisitFor, location: true, insurances: filterList.insurance,
  }

  // Vue unwraps the computed `place` inside the reactive object, so it is read as a plain string.
  // It refers back to `vm`, which works because it is first evaluated after `vm` has been
  // assigned.
  const vm = reactive({
    filterList, usesService, offersVisitFor,
    asksAge: (usesService && filterList.patient_age && !Orvia.rootScope.SCHEDULING_FOR_OTHER) || (form.patientAge != null && !form.visit_for),
    tiles: (!usesService && apply ? PANEL_ORDER : usesService || isVelmont() ? ORDER : PLAIN_ORDER).filter((key) => key in lists ? lists[key as ListKey].list.length : isOffered[key]),
    titleOf: (key: ListKey) => lists[key].title,
    selected: {
      categories: categories.filter(({ id }) => id === 'pcp' ? form.isPCP : form.isFavorite),
      facilities: among(lists.facilities.list, form.facilities),
      conditions: among(lists.conditions.list, form.conditions?.slice(0, 1)),
      treatments: among(lists.treatments.list, form.treatments?.slice(0, 1)),
      in_person_or_virtual: among(lists.in_person_or_virtual.list, form.in_person_or_virtual),
      gender: among(lists.gender.list, form.gender?.slice(0, 1)),
      languages: among(lists.languages.list, form.languages),
      specialities: [...chosenBefore, ...among(programs, form.programs)],
    } as Record<ListKey, Filter[]>,
    location: {
      city: form.city, zipcode: form.zipcode,
      distance: radiusChoices.find(({ id }) => id === form.distance?.id) ?? form.distance,
      locationSelect: inputs.locationChoices.find(({ id }) => id === form.locationSelect?.id),
      state: inputs.states.find(({ value }) => value === form.state?.value) ?? form.state,
    } as LocationSelection,
    /** An empty ZIP code is no place. */
    place: computed((): string => typedPlace(vm.location)
      || (vm.location.locationSelect?.id === ZIPCODE_ID ? '' : vm.location.locationSelect?.display_text ?? '')),
    insurances: (form.self_pay ? [selfPay] : [...form.insurances ?? []]) as InsuranceSelection[],
    availability: form.availability,
    sort_by: sortings.find(({ id }) => id === form.sort_by?.id) ?? form.sort_by,
    visit_for: form.visit_for,
    patientAge: form.patientAge,
    accepting_new_patients: !!form.accepting_new_patients,
    covid_testing_location: !!form.covid_testing_location,
    track, events, changed, ageChanged, dropped, ticked,
    /** Called after a list or a place was applied. */
    applied: changed,
    openList, openLocation, openInsurances, openAvailability, openSort, openVisitFor, write, reset,
  })

  // A cleared filter comes back as null. A dismissed dialog rejects instead, which skips the
  // callers' `then` and so leaves their selection alone.
  async function choose<Item extends object>(filter: ListFilter<Item>): Promise<Item | Item[] | null> {
    // Dismissing the dialog keeps the filter, closing it without a value clears it.
    const { result } = modalService.open<Item | Item[] | undefined>({
      templateUrl: templateUrls.listFilterTemplate,
      resolve: { ...filter, mixPanelParentEvent: events.prefix } as ListFilter<never>,
    })
    return (await result) ?? null
  }
  // `choice` must store the result itself, because `goOn` may search with it right away. Only the
  // reason "cancel" counts as going back to all filters; other rejections end here without an
  // event.
  const attempt = (title: string, choice: Promise<void>, goOn = changed) => {
    choice.then(goOn, (reason) => { if (reason === 'cancel') events.leftFilter(title).forEach(track) })
  }
  // Looks up `applied` when the dialog closes rather than when it opens, so a handler that was put
  // on `vm` in the meantime is the one that runs.
  const goOnApplied = () => vm.applied()
  /** A double click opens only one dialog. */
  const newestDialog = latest()

  function openList(key: ListKey) {
    const { list, title, dialog = title } = lists[key]
    // A single choice goes on with `changed`, a list with several goes through `vm.applied`.
    const isSingle = SINGLE.includes(key) || (key === 'categories' && !!apply)
    const ticked = vm.selected[key]
    // The id alone isn't enough: specialities known by name all have an undefined id, and a
    // program may have the same id as a speciality.
    const isTicked = (one: Filter) => ticked.some(({ id, isProgram, name }) => id === one.id && name === one.name && isProgram === one.isProgram)
    track(events.opened(key))
    // The dialog gets copies with their own `checked`, so ticking there leaves the shared records
    // of the service alone until the choice is applied.
    attempt(dialog, choose({
      list: list.map((one) => ({ ...one, checked: isTicked(one) })), listType: isSingle ? 'radio-tile' : 'checkbox',
      filterTitle: dialog, input: isSingle ? list.find(isTicked) : undefined,
      comparator: key === 'languages' || (isSingle && apply) ? undefined : startsWith,
      searchBar: !['categories', 'gender', 'in_person_or_virtual'].includes(key), hideClearButton: isOwnForm && isVelmont(),
      events: events.ofList(key, dialog),
    }).then((chosen) => { vm.selected[key] = [chosen ?? []].flat() }).finally(() => {
      // By now a new choice has been stored, so its name is the one told. After a dismissal it is
      // the earlier choice.
      if (key === 'gender') track(events.leftGender(vm.selected.gender[0]?.id))
    }), isSingle ? changed : goOnApplied)
  }
  // In the platform's own form the radius is 25 in Velmont and 50 elsewhere. If the radius choices
  // lack that number, no distance is set.
  const usualPlace = (): LocationSelection => ({
    locationSelect: inputs.locationChoices[0],
    distance: isMyProviders ? undefined
      : isOwnForm ? radiusChoices.find(({ id }) => id === (isVelmont() ? 25 : 50)) : doctorFactory.getDefaultProviderSearchDistance(inputs.clientDistance),
  })
  function openLocation() {
    track(events.openedPlace)
    attempt(translate('Distance'), commonUtils.openLocationFilterModal(
      [...radiusChoices], [...inputs.locationChoices], inputs.states, vm.location, isBeforeSearch ? 'Location' : 'Distance',
      isBeforeSearch ? '' : events.prefix, isMyProviders || (!usesService && !isVelmont() && !isBeforeSearch),
      undefined, undefined, isOwnForm && !isBeforeSearch,
    ).result.then((location) => {
      // A place without a kind means that the member cleared it. The platform's own form then
      // returns to its default place, while elsewhere the empty one is stored.
      const isCleared = !location.locationSelect?.id
      track(events.leftPlace(isCleared))
      vm.location = isCleared && isOwnForm ? usualPlace() : location
    }), goOnApplied)
  }
  async function openInsurances() {
    track(events.opened('insurances'))
    // Several clicks while the insurances load would otherwise each open a dialog once the list
    // arrives.
    const insurances = await newestDialog(Promise.resolve(inputs.insurances))
    // Closing without a value clears the insurances. Paying oneself excludes every plan, so it
    // replaces the whole list if it comes first.
    attempt(translate('Insurance'), commonUtils.openInsuranceModal({
      insurances, selectedInsurances: vm.insurances, clearOptions: { show: vm.insurances.length > 0 },
    }).result.then((chosen = []) => { vm.insurances = chosen[0]?.id === SELF_PAY ? [selfPay] : chosen }))
  }
  function openAvailability() {
    track(events.opened('availability'))
    attempt(translate('Availability'), commonUtils.openAvailabilityModal(vm.availability as never).result.then(({ availabilityValue, seeBeforeValue }) => {
      // A "see before" date takes precedence over the ready-made choices. Its name holds the date
      // as shown to members, its value the ISO form for the search.
      const day = seeBeforeValue && moment(seeBeforeValue)
      vm.availability = day
        ? { name: translate('See before [[date]]', { date: shownDay(day) }), value: day.format(ISO_DATE_FORMAT) }
        : availabilityValue as SearchForm['availability']
    }))
  }
  function openSort() {
    track(events.openedSort)
    const filterTitle = translate('Sort by')
    attempt(filterTitle, choose({
      list: sortings, listType: 'radio-tile', filterTitle, input: vm.sort_by ?? sortings[0], events: events.ofList('sort_by', filterTitle),
    }).then((chosen) => {
      // Sorting can't be empty, so clearing it returns to the first option. That isn't tracked,
      // because nobody chose it.
      const [choice = sortings[0]!] = [chosen ?? []].flat()
      if (chosen) track(events.sorted(filterTitle, choice.label))
      vm.sort_by = choice
    }))
  }
  function openVisitFor() {
    track(events.openedVisitFor)
    const self = { id: member.uuid ?? '', display_text: nameOfMember(member) }
    attempt(translate('Who is this visit for?'), commonUtils.openVisitForModal(
      [self, { id: SOMEONE_ELSE, display_text: translate('Someone else') }], vm.visit_for, events.prefix,
    ).result.then((chosen) => {
      // The dialog may return an empty date of birth, hence `||`. The member's own date then
      // counts, unless age doesn't matter: someone born 42 years ago gets 42, or no age with
      // `isForAnyAge`. Without any date, an earlier age is removed too.
      const birth = chosen.dateOfBirth || (inputs.isForAnyAge ? undefined : member.date_of_birth)
      vm.visit_for = chosen
      vm.patientAge = birth ? commonUtils.getAgeFromDob(birth) : undefined
    }))
  }

  function dropped(key: ListKey, choice: unknown) {
    // In the platform's own form, the event names the first item that was chosen.
    const ticked = [choice as Filter, ...isOwnForm ? vm.selected[key] : []]
    // The item was already taken out of the selection when the name is looked up, so it is passed
    // in separately. `left` uses the name only for visit types, where "Virtual" has an event.
    track(events.left(key, lists[key].list.find((one) => ticked.some(({ id }) => id === one.id))?.name))
    changed()
  }
  function ticked(name: string, isOn: boolean) {
    track(events.ticked(name, isOn))
    changed()
  }
  /** An invalid age stays in the field with its message, and isn't applied. */
  function ageChanged() {
    // Null and undefined count as the same, so leaving an empty field empty starts no search.
    if (isAge(vm.patientAge) && (vm.patientAge ?? undefined) !== (form.patientAge ?? undefined)) changed()
  }

  /** The search with what was chosen. */
  function write(): SearchForm {
    const { selected } = vm
    // Specialities known only by name have no id and are left out here. `write` stores their names
    // beside the ids.
    const ids = (list: Filter[]) => list.flatMap(({ id }) => id ?? [])
    // Undoes the merging of both kinds in one list. Specialities don't carry the flag, so it is
    // made a boolean before it is compared.
    const [ownSpecialities, ownPrograms] = [false, true].map((isProgram) =>
      selected.specialities.filter((one) => !!one.isProgram === isProgram)) as [Filter[], Filter[]]
    const isSelfPay = vm.insurances[0]?.id === SELF_PAY
    // A kind of care stays until members take it out or choose another one.
    const isCare = isCareNamed && ownSpecialities.length === chosenBefore.length && ownSpecialities.every(({ name }) => isCalled(name, String(form.specialityName)))
    // Only the fields of the chosen kind of place are written. A ZIP code typed before switching
    // to a city becomes undefined, which also overrides the one in `form`.
    const place = vm.location.locationSelect?.id
    // Later entries win over `form`, so a field must be left out to keep its earlier value. That
    // is done for lists that didn't load, and for the specialities while the kind of care is
    // unchanged or, on the platform, none are known. An invalid age falls back to that of the
    // search, and unticked boxes become null rather than false.
    return {
      ...form, ...vm.location,
      distance: vm.location.distance, zipcode: place === ZIPCODE_ID ? vm.location.zipcode : undefined,
      ...place === CITY_STATE_ID ? { city: vm.location.city, state: vm.location.state } : { city: undefined, state: undefined },
      isPCP: selected.categories.some(({ id }) => id === 'pcp'), isFavorite: selected.categories.some(({ id }) => id === 'favorite'),
      ...inputs.choices && {
        facilities: ids(selected.facilities), conditions: ids(selected.conditions), treatments: ids(selected.treatments),
        in_person_or_virtual: ids(selected.in_person_or_virtual), gender: ids(selected.gender), languages: ids(selected.languages),
        programs: ids(ownPrograms),
      },
      ...!isCare && (usesService || known.length) && {
        specialities: ids(ownSpecialities) as number[], specialityName: ownSpecialities.map(({ name }) => name),
      },
      insurances: isSelfPay ? [] : vm.insurances, self_pay: isSelfPay,
      availability: vm.availability, sort_by: vm.sort_by, visit_for: vm.visit_for,
      patientAge: isAge(vm.patientAge) ? vm.patientAge : form.patientAge,
      accepting_new_patients: vm.accepting_new_patients || null, covid_testing_location: vm.covid_testing_location || null,
    }
  }

  /** Clears the filters, but keeps the text, the kind of care and a patient other than the member. */
  function reset(): SearchForm {
    // Everything kept is read from the original search, so choices on `vm` that weren't applied
    // don't count. `vm` itself stays as it is.
    const { isAdultVaccine, isCovidProvider, isEmergencyCare, isPrimaryCare, isUrgentCare, patientAge, search, visit_for } = form
    // If several flags are set, urgent care comes before emergency care, and that before primary
    // care.
    const kind = isUrgentCare ? mainMenuKeys.urgentCare : isEmergencyCare ? mainMenuKeys.emergencyCare
      : isPrimaryCare ? mainMenuKeys.primaryCare : undefined
    const { isEmergency, isUrgent } = urgencyIn(form)
    const isGuest = !!appStorage.get('is_guest_session', false)
    // Only in Velmont does a reset name the member as the patient, and not for emergencies.
    const isForOne = isVelmont() && !!Orvia.rootScope.SCHEDULING_FOR_OTHER && !isEmergency
    // The order matters: the member is put in first, and a guest's or another person's `visit_for`
    // and age then replace both. The data for the kind of care comes after the kept name and may
    // override it.
    return {
      search, ...usualPlace(),
      ...isVelmont() && { sort_by: commonFilterUtils.getSortingChoice(isUrgent ? SORT_OPTIONS.DISTANCE : SORT_OPTIONS.RELEVANCE) },
      // The platform's own form shows no age, so members couldn't remove it.
      ...isForOne && !isOwnForm && member.uuid && {
        visit_for: { userData: { id: member.uuid, display_text: nameOfMember(member) } }, patientAge: inputs.isForAnyAge ? undefined : member.age,
      },
      ...isGuest || (isVelmont() && offersVisitFor && isForOther(form)) ? { visit_for, patientAge } : {},
      ...isCareNamed ? { specialityName: form.specialityName, specialities: form.specialities } : {},
      ...kind && commonUtils.getSpecialCareFormData(kind), isAdultVaccine, isCovidProvider,
    }
  }
  return vm
}
export type ProviderFilters = ReturnType<typeof providerFilters>
