import type { createBackend } from './backend'

/** Adds all that a started platform shows. It takes seconds, so most tests do without. */
export function addSampleData(levers: ReturnType<typeof createBackend>['levers']) {
  levers.addTwoMonths(undefined)
  levers.addWithdrawals(undefined)
  levers.addInvoices(undefined)
  levers.addSavedDetails(undefined)
  levers.addDrawings(undefined)
  levers.addCareer(undefined)
  levers.addBusyDays(undefined)
  levers.addQualityCases(undefined)
  levers.addMedicalOrders(undefined)
  levers.addHospitalDeskWork(undefined)
  levers.addSearches(undefined)
  levers.addApplicants(undefined)
  levers.addRecheckCases(undefined)
  levers.addSampleTickets(undefined)
  levers.addFamilies(undefined)
  levers.addReaders(undefined)
  levers.addSignatures(undefined)
  levers.addOfficeWork(undefined)
}
